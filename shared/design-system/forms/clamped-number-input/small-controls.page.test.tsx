// The small controls of forms and windows, which would each cost a page of their own to test.
import { CalloutBanner } from '@quendal/design-system/callout-banner'
import { GatedActionButton } from '@quendal/design-system/gated-action-button'
import { IndicatorStrip } from '@quendal/design-system/indicator-strip'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { LightSwitchToggle } from '@quendal/design-system/light-switch-toggle'
import { MiddleTruncate } from '@quendal/design-system/middle-truncate'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ClampedNumberInput, type ClampedNumberInputProps } from '.'

/**
 * Both mocks are shared by every `Amount` and keep their calls across renders, so the checks below
 * look at the last call.
 */
const onChange = vi.fn()
const onDraftChange = vi.fn()

/**
 * Plays the parent that owns the value: a reported number is noted and then handed back to the
 * field. The props are spread last, so a test can override any of the defaults.
 */
function Amount(props: Partial<ClampedNumberInputProps>) {
  const [value, setValue] = useState(5)
  return (
    <ClampedNumberInput
      aria-label="Amount"
      min={1}
      max={10}
      value={value}
      onChange={(next) => {
        onChange(next)
        setValue(next)
      }}
      onDraftChange={onDraftChange}
      {...props}
    />
  )
}

test('a number stays within its bounds, and an emptied field gets its number back', async () => {
  const { rerender } = await render(
    <>
      <Amount />
      <button type="button">After</button>
    </>,
  )
  const amount = named('textbox', 'Amount')
  await userEvent.fill(amount, '70')
  // 70 would be clamped to 10, so what is typed is no allowed number and the draft is reported as
  // null.
  expect(onDraftChange).toHaveBeenLastCalledWith(null)
  // Enter settles the draft, and only then does the field show the clamped 10.
  await userEvent.keyboard('{Enter}')
  await expect.element(amount).toHaveValue('10')
  await pressTo('{Tab}', button('After'))
  await click(amount)
  // Emptying reports no number to the parent, so the value stays 10 and the field shows it again.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Enter}')
  await expect.element(amount).toHaveValue('10')
  expect(onChange).toHaveBeenLastCalledWith(10)

  // Without clamping, the tip has to say what is allowed; with `max` null it names the lower bound
  // alone.
  await rerender(<Amount clamp={false} />)
  await expect.element(amount).toHaveAttribute('title', 'Allowed: 1 to 10')
  await rerender(<Amount clamp={false} max={null} />)
  await expect.element(amount).toHaveAttribute('title', 'Allowed: 1 or more')
})

test('a switch of two halves keeps its own state, and reports each press', async () => {
  const onSwitch = vi.fn()
  await render(<LightSwitchToggle defaultValue onChange={onSwitch} />)
  await click(button('OFF'))
  await expect.element(button('OFF')).toHaveAttribute('aria-pressed', 'true')
  // A press on the half that is already chosen is reported too, hence two calls with false.
  await click(button('OFF'))
  expect(onSwitch.mock.calls).toEqual([[false], [false]])
})

// A reason of blanks counts as none: the button stays enabled and no status element is drawn. A
// real reason disables it and becomes its accessible description.
test('a button is switched off by a reason that says something', async () => {
  const { rerender } = await render(<GatedActionButton reason="   ">Send</GatedActionButton>)
  await expect.element(button('Send')).toBeEnabled()
  expect(page.getByRole('status').query()).toBeNull()
  await rerender(<GatedActionButton reason="Nobody is chosen">Send</GatedActionButton>)
  await expect.element(button('Send')).toBeDisabled()
  await expect.element(button('Send')).toHaveAccessibleDescription('Nobody is chosen')
})

// The name has 16 letters, the end 6 and the suffix 4. All 26 fit into 40; 24 has room for name
// and end, 17 for the name alone, and at 10 the name itself is cut.
test('where a line is too short, the suffix goes first, then the end, and then the middle of the name', async () => {
  const line = (width: number) => (
    <div style={{ width, font: '16px monospace' }}>
      <MiddleTruncate text="quarterly-report" end=".final" endSuffix=" (2)" endGivesWay />
    </div>
  )
  const { container, rerender } = await render(line(400))
  // A part counts as seen when its top lies more than 1 px above the bottom edge of the whole; a
  // part pushed below that edge, or one that isn't found, doesn't.
  const isSeen = (selector: string) => {
    const [whole, part] = ['[data-end-gives-way]', selector].map((wanted) =>
      container.querySelector(wanted)?.getBoundingClientRect(),
    )
    return Boolean(whole && part && part.top < whole.bottom - 1)
  }
  // Each letter is reckoned at 10 px, so the loop tries widths of 400, 240, 170 and 100 px.
  const letter = 400 / 40
  const seen = []
  for (const letters of [40, 24, 17, 10]) {
    await rerender(line(letters * letter))
    // Content wider than its own box means that the name is cut.
    const head = container.querySelector('[data-name] > span')
    seen.push([
      isSeen('[data-gives-way-first]'),
      isSeen('[data-gives-way]'),
      head !== null && head.scrollWidth > head.clientWidth,
    ])
  }
  expect(seen).toEqual([
    [true, true, false],
    [false, true, false],
    [false, false, false],
    [false, false, true],
  ])
  // The line is at its narrowest here, yet the title still holds the full text.
  await expect.element(page.getByTitle('quarterly-report.final (2)')).toBeVisible()
})

test('marks in a strip are items that say their state, and a notice can be dismissed', async () => {
  const onDismiss = vi.fn()
  // "constructor" is a name that plain objects inherit, so the banner has to cope with a tone that
  // a careless lookup would find.
  await render(
    <>
      <IndicatorStrip items={[{ id: 'late', on: true, label: 'Late' }]} />
      <CalloutBanner tone="constructor" title="A new price" onDismiss={onDismiss} />
    </>,
  )
  await expect.element(page.getByRole('list').getByRole('listitem')).toHaveAttribute('title', 'Late: Yes')
  await click(button('Dismiss'))
  expect(onDismiss).toHaveBeenCalledOnce()
})
