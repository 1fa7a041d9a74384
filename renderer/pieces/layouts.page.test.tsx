import { createRef } from 'react'
import { expect, test, vi } from 'vitest'
import { requiredElement } from '../required-element'
import { show } from '../testing/in-page'
import { AuthScreen, KitBanner, PageFrame } from './'

const slotsIn = (container: Element) =>
  [...container.querySelectorAll<HTMLElement>('[data-slot^=page], [data-page-notices]')].map(
    ({ dataset }) => dataset.slot,
  )

test('a page frame draws only the parts it is given, and its reference is the page that scrolls', async () => {
  const ref = createRef<HTMLDivElement>()
  const tall = <div style={{ height: 2000 }} />
  const { container, rerender } = await show(<PageFrame>{tall}</PageFrame>)
  expect(slotsIn(container)).toEqual(['page-frame', 'page'])

  await rerender(
    <PageFrame ref={ref} sidebar="Side" scopeBar="Scope" footer="Foot" notices={<KitBanner title="News" />}>
      {tall}
    </PageFrame>,
  )
  expect(slotsIn(container)).toEqual([
    'page-split',
    'page-sidebar',
    'page-frame',
    'page-scope-bar',
    'page',
    'page-footer',
    'notices',
  ])
  ref.current?.scrollTo(0, 100)
  expect(ref.current?.scrollTop).toBe(100)
})

test('an auth screen keeps an empty actions row unless told not to, and reports the height it needs', async () => {
  const onFit = vi.fn()
  const screen = (bodyHeight: number, footer?: null) => (
    <AuthScreen title="Sign In" footer={footer} onFit={onFit}>
      <div style={{ height: bodyHeight }} />
    </AuthScreen>
  )
  const { container, rerender } = await show(screen(100))
  const column = requiredElement(container, 'main > div')
  expect(requiredElement(container, '[data-auth-actions]').offsetHeight).toBe(30)
  const needed = column.offsetHeight + 32 + 20
  expect(onFit).toHaveBeenLastCalledWith(needed)

  await rerender(screen(1100, null))
  await expect.poll(() => onFit.mock.lastCall).toEqual([needed + 1000 - 30 - 24])
})
