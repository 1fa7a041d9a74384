import { boxOf, button, click, named } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AnchoredToolbar, type AnchorRect } from '.'

test('the toolbar follows its place, and leaves the caret in the text', async () => {
  const pressed = vi.fn()
  const page_ = (rect: AnchorRect | null) => (
    <>
      <input aria-label="Text" defaultValue="Some words" />
      <AnchoredToolbar open rect={rect} aria-label="Format">
        <button type="button" onClick={pressed}>
          Bold
        </button>
        <input aria-label="Link" />
      </AnchoredToolbar>
    </>
  )
  const { rerender } = await render(page_(null))
  const text = page.getByRole('textbox', { name: 'Text' })
  await click(text)
  expect(page.getByRole('toolbar').query()).toBeNull()

  await rerender(page_({ x: 300, y: 200, width: 100, height: 20 }))
  const toolbar = named('toolbar', 'Format')
  await expect.poll(() => Math.round(boxOf(toolbar).bottom)).toBe(192)
  const { left } = boxOf(toolbar)
  await rerender(page_({ x: 301, y: 200, width: 100, height: 20 }))
  await expect.poll(() => boxOf(toolbar).left).toBe(left + 1)

  await click(button('Bold'))
  expect(pressed).toHaveBeenCalledOnce()
  await expect.element(text).toHaveFocus()
  await click(page.getByRole('textbox', { name: 'Link' }))
  await userEvent.keyboard('a')
  await expect.element(page.getByRole('textbox', { name: 'Link' })).toHaveValue('a')
})
