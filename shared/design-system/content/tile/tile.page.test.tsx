import { HostLink } from '@quendal/design-system/links'
import { deadClickSlot } from '@quendal/design-system/press'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FreeTile, Tile } from '.'

afterEach(() => vi.restoreAllMocks())

test.for([
  ['radio', false, 'aria-checked'],
  ['treeitem', false, 'aria-selected'],
  [undefined, false, 'aria-pressed'],
  [undefined, true, null],
] as const)('with the role %s, lent to a link: %s, the choice is told by %s', async ([role, asChild, attribute]) => {
  const { container } = await render(
    <Tile role={role} asChild={asChild} selected={false} title="Monthly">
      <HostLink href="/monthly" />
    </Tile>,
  )
  const told = [...(container.firstElementChild?.attributes ?? [])].filter(({ name }) =>
    /checked|selected|pressed/.test(name),
  )
  expect(told.map(({ name, value }) => [name, value])).toEqual(attribute ? [[attribute, 'false']] : [])
})

test('what is cut off is in the tip of the tile, for as long as it is cut', async () => {
  const tile = (width: number) => (
    <div style={{ width }}>
      <Tile title="Orders that wait for an approval" line="Northwind" />
    </div>
  )
  const { rerender } = await render(tile(120))
  const entered = async () => {
    await userEvent.unhover(page.getByRole('button'))
    await userEvent.hover(page.getByRole('button'))
    return page.getByRole('button').element().getAttribute('title')
  }
  expect(await entered()).toBe('Orders that wait for an approval\nNorthwind')
  await rerender(tile(500))
  expect(await entered()).toBeNull()
})

test('a tile that is switched off opens no link, by neither button', async () => {
  const [opened, onClick] = [vi.fn(), vi.fn()]
  await render(
    <Tile asChild disabled title="Reports" onClick={onClick}>
      <HostLink href="/reports" onClick={opened} onAuxClick={opened} />
    </Tile>,
  )
  const link = page.getByRole('link', { name: 'Reports' })
  await expect.element(link).toBeDisabled()
  link.element().dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
  link.element().dispatchEvent(new MouseEvent('auxclick', { bubbles: true, cancelable: true, button: 1 }))
  expect([link.element().hasAttribute('href'), opened.mock.calls, onClick.mock.calls]).toEqual([false, [], []])
})

test('a tile that leads elsewhere draws no chevron', async () => {
  const heard = heardConsole()
  const { container } = await render(
    <Tile asChild title="Reports" end={<ChevronRightGlyph />}>
      <HostLink href="/reports" />
    </Tile>,
  )
  expect(container.querySelector('svg')).toBeNull()
  expect(heard.error[0]).toContain('[chevron-law] Tile "Reports" navigates')
})

test('only presses that answer nothing are watched for an effect', async () => {
  const watch = vi.fn()
  Object.assign(deadClickSlot(), { watch })
  await render(
    <>
      <Tile title="Silent" onClick={() => {}} />
      <Tile title="Working" onClick={async () => {}} />
      <FreeTile expanded>Free</FreeTile>
    </>,
  )
  await page.getByRole('button', { name: 'Silent' }).click()
  await page.getByRole('button', { name: 'Working' }).click()
  Reflect.deleteProperty(deadClickSlot(), 'watch')
  expect(watch.mock.calls.map(([tile]) => tile.textContent)).toEqual(['Silent'])
  await expect.element(page.getByRole('button', { name: 'Free' })).toHaveAttribute('data-selected', '')
})
