import { click } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ColorPickerDialog, openColorPickerDialog } from '.'

const hex = page.getByRole('textbox', { name: 'Hex' })
const spectrum = page.getByRole('slider', { name: 'Saturation and brightness' })
const ok = page.getByRole('button', { name: 'OK' })
const layers = () => document.querySelectorAll('[data-orvek-color-picker-layer]').length

test('a colour is picked by keys alone, and Escape answers none', async () => {
  const picked = openColorPickerDialog({ value: '#FF0D0D' })
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveFocus()
  await userEvent.keyboard('{Tab}{Shift>}{ArrowRight}{ArrowDown}{ArrowDown}{/Shift}')
  await expect.element(spectrum).toHaveAttribute('aria-valuetext', '#cc0000')
  await userEvent.keyboard('{Tab}{End}{Tab}{Tab}{Tab}{Enter}')
  expect(await picked).toBe('#cc0003')
  await expect.poll(layers).toBe(0)

  const cancelled = openColorPickerDialog({ value: 'blue' })
  await expect.element(hex).toHaveValue('#4285f4')
  await userEvent.keyboard('{Escape}')
  expect(await cancelled).toBeNull()
  await expect.poll(layers).toBe(0)
})

test('half a colour cannot be confirmed, a press picks, and each opening starts from the value', async () => {
  const onOk = vi.fn()
  const picker = (open: boolean) => <ColorPickerDialog open={open} value="#ff0000" onCancel={() => {}} onOk={onOk} />
  const { rerender } = await render(picker(true))
  await click(hex)
  await expect.element(hex).toHaveFocus()
  await userEvent.keyboard('{Control>}a{/Control}4285F')
  await expect.element(ok).toBeDisabled()
  await expect.element(spectrum).toHaveAttribute('aria-valuetext', '#ff0000')
  await userEvent.keyboard('4')
  await click(ok)
  expect(onOk.mock.calls).toEqual([['#4285f4']])

  await click(spectrum)
  await expect.element(spectrum).toHaveAttribute('aria-valuenow', '50')
  await rerender(picker(false))
  await rerender(picker(true))
  await expect.element(hex).toHaveValue('#ff0000')
})
