import { atRest } from '@quendal/design-system/layers/testing/hands'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { CopyMenuButtonProps } from './copy-button-look'
import { CopyMenuButton } from './copy-menu-button'

let written: string[]

beforeEach(() => {
  freshHost()
  written = []
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(async (text) => void written.push(text))
})

const draw = (props: Partial<CopyMenuButtonProps> = {}) =>
  render(
    <main className="p-10">
      <CopyMenuButton content="**Bold** <think>quietly</think>words" {...props} />
    </main>,
  )

const button = () => page.getByRole('button', { name: 'Copy content: Copy as Markdown' })

test('a press copies, and the menu that opens copies in every other way', async () => {
  const toasts = recordToasts()
  await draw()
  await button().click()
  const menu = page.getByRole('menu', { name: 'Copy as' })
  // While it fades in, its words are pale.
  await atRest(menu)
  expect(await accessibilityProblems(menu.element())).toEqual([])
  await page.getByRole('menuitem', { name: 'Copy content' }).click()
  await expect.element(menu).not.toBeInTheDocument()
  await expect.poll(() => written).toEqual(['**Bold** words', 'Bold words'])
  expect(toasts.map(([, title]) => title)).toEqual(['Markdown copied', 'Content copied'])
})

test('what the press has copied is not copied again', async () => {
  registerKindHost({ unifiedBlocks: true })
  const copy = vi.fn(async (_: string) => true)
  await draw({ copy })
  await button().click()
  const again = page.getByRole('menuitem', { name: /Copy as Markdown/ })
  await again.click()
  await expect.element(again).not.toBeInTheDocument()
  expect(copy.mock.calls).toEqual([['markdown']])
})

test('content that can not be written down is told', async () => {
  const toasts = recordToasts()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await draw({
    copy: () => {
      throw new Error('no text')
    },
  })
  await button().click()
  await expect.poll(() => toasts.map(([, title]) => title)).toEqual(['Nothing was copied'])
})

test('a copy that failed shows no check', async () => {
  const ended = Promise.withResolvers<boolean>()
  const copy = vi.fn(() => ended.promise)
  await draw({ copy })
  await button().click()
  await expect.poll(() => copy.mock.calls.length).toBe(1)
  ended.resolve(false)
  await ended.promise
  await expect.element(button()).toBeVisible()
  expect(document.querySelector('.glyph-check')).toBeNull()
})

test('the keyboard leads into the menu, and back to the button', async () => {
  await draw()
  await userEvent.tab()
  await expect.element(button()).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  const menu = page.getByRole('menu', { name: 'Copy as' })
  await expect.element(menu).toBeVisible()
  await expect.element(button()).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('menuitem', { name: /Copy as Markdown/ })).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('menuitem', { name: 'Copy content' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => written).toEqual(['**Bold** words', 'Bold words'])
  await expect.element(button()).toHaveFocus()
})
