import { sendPointer } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { splitVariableChips, VariableChipWithPeek } from './'

const loads = vi.hoisted(() => ({ failures: 0, gate: undefined as Promise<void> | undefined, ended: 0 }))

vi.mock(import('@quendal/kit/chunk-loading'), async (original) => ({
  ...(await original()),
  loadWithRecovery: async (loader) => {
    await loads.gate
    try {
      if (loads.failures-- > 0) throw new TypeError('Importing a module script failed.')
      return await loader()
    } finally {
      loads.ended++
    }
  },
}))

afterEach(() => void vi.restoreAllMocks())

const chip = page.getByRole('button', { name: 'Variable Guest Name' })
const card = page.getByTestId('variable-peek')

const draw = () =>
  render(
    <div style={{ padding: 60 }}>
      <p>Ask {splitVariableChips('{{guest_name}}')} first</p>
      <button type="button">After</button>
    </div>,
  )

// Comes first: only here has nobody loaded the card yet.
test('who only passes by meets no card, and a card that failed to load is asked for again', async () => {
  const { error } = heardConsole()
  const opened = Promise.withResolvers<void>()
  loads.gate = opened.promise
  loads.failures = 1
  await draw()
  await chip.hover()
  opened.resolve()
  await expect.poll(() => error).toEqual([expect.stringContaining('the light control stays')])

  const again = Promise.withResolvers<void>()
  loads.gate = again.promise
  sendPointer(chip, 'pointerover', { pointerType: 'touch' })
  await page.getByRole('button', { name: 'After' }).hover()
  await chip.hover()
  await page.getByRole('button', { name: 'After' }).hover()
  again.resolve()
  await expect.poll(() => loads.ended).toBe(2)
  // The pill's own module has been read by now; a frame later it would stand in the page.
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  expect(card.elements()).toEqual([])

  await chip.hover()
  await expect.element(card).toBeVisible()
})

test('woken by Tab, the chip keeps the keyboard; Escape closes its card, and Enter opens it again', async () => {
  await draw()
  await userEvent.keyboard('{Tab}')
  await expect.element(card).toBeVisible()
  await expect.element(chip).toHaveFocus()
  await expect.element(card).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(card).not.toBeInTheDocument()
  await userEvent.keyboard('{Enter}')
  await expect.element(card).toBeVisible()
  await expect.element(chip).toHaveFocus()
})

test('a chip without a name draws nothing, and texts without variables stay whole', async () => {
  const { container } = await render(<VariableChipWithPeek data-name="" />)
  expect(container.textContent).toBe('')
  expect([splitVariableChips(''), splitVariableChips('Plain')]).toEqual([[''], ['Plain']])
  expect(splitVariableChips('Ask {{guest_name}}{{#vip}}')).toEqual(['Ask ', expect.anything(), expect.anything()])
})

test('all of a long name is seen, since whoever copies the text takes it along', async () => {
  const name = 'guest who has asked for a table by the window '
  const { container } = await render(<p style={{ width: 300 }}>Dear {splitVariableChips(`{{${name.repeat(5)}}}`)}</p>)
  const texts = Array.from(container.querySelectorAll('span'))
  expect(texts.filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)).toEqual([])
})
