/*
 * Uses the whole tool in a browser as a person would, by the names of its buttons and fields.
 * Results may be made in pieces, so the tests poll for a text instead of reading it right after a
 * press. They cover rules set by hand and by the settings, hand edits, broken and long input, and
 * what the owner is told.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { JsonTruncator, type JsonTruncatorProps, type TruncatorSurfaceState } from './truncator'

/**
 * Two strings are longer than the usual threshold of 100, and the list has one item more than the
 * usual 3 that are kept. All three strings are named bio.
 */
const TEXT = JSON.stringify({ bio: 'short', users: [{ bio: 'x'.repeat(200) }, { bio: 'y'.repeat(150) }, 3, 4] })

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const Tool = (props: JsonTruncatorProps) => (
  <div style={{ height: 600, width: 1200 }}>
    <JsonTruncator initialValue={TEXT} {...props} />
  </div>
)
const result = () => page.getByRole('textbox', { name: 'Result' })
const resultText = () => result().element().textContent

test('fields are cut by rules and by hand, and a press shows the very field in the result', async () => {
  const { container } = await render(<Tool />)
  await button(/users\[1\]\.bio/).click()
  // Both long fields have the same name, so the y proves that the second one was selected.
  await expect.poll(() => getSelection()?.toString()).toMatch(/^"bio": "y/)
  await button('Apply').click()
  // Of 150 characters, 45 stay at either end.
  await expect.poll(resultText).toContain(`${'y'.repeat(45)}... [TRUNCATED] ...${'y'.repeat(45)}`)
  await button('Arrays').click()
  await expect.poll(resultText).toContain('...[1 more item removed]')
  // The press on Arrays set a rule too, but an automatic one, which isn't counted as manual.
  await expect.element(page.getByText('1 manual')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])
  await button('Reset manual').click()
  await expect.poll(resultText).toContain('y'.repeat(150))
})

test('several fields are searched for, chosen and cut at once', async () => {
  await render(<Tool />)
  await page.getByLabelText('Search key name or path').fill('bio')
  await page.getByRole('checkbox', { name: 'Select all strings in view' }).click()
  // The short bio is chosen as well. Its rule counts, though its five characters are too few to be
  // cut.
  await button('Apply to 3').click()
  await expect.element(page.getByText('3 manual')).toBeVisible()
  await page.getByLabelText('Search key name or path').fill('nobody')
  await expect.element(page.getByText('No fields match "nobody".')).toBeVisible()
  await button('Clear search').click()
  await expect.element(page.getByLabelText('Search key name or path')).toHaveFocus()
})

test('a result changed by hand stands until a rule changes', async () => {
  await render(<Tool />)
  await result().click()
  await userEvent.keyboard('!')
  await expect.element(page.getByText('manually edited')).toBeVisible()
  await button('Depth').click()
  await expect.element(page.getByText('manually edited')).not.toBeInTheDocument()
  // This marker needs a limit of 2: the root is at depth 0, users at 1, and the objects with their
  // one key at 2.
  await expect.poll(resultText).toContain('...{1 key — depth limited}')
})

test('while the input is broken, the result stays as it was, and rules wait', async () => {
  await render(<Tool />)
  await button('Auto').click()
  await expect.element(page.getByText('2 affected')).toBeVisible()
  const before = resultText()
  await page.getByRole('textbox', { name: 'Input JSON' }).click()
  // Goes to the end of the input first, so the mark comes after the whole value and breaks the
  // JSON.
  await userEvent.keyboard('{Control>}{End}{/Control}!')
  await expect.element(page.getByText(/line 1, column/)).toBeVisible()
  await expect.element(page.getByText('2 affected')).not.toBeInTheDocument()
  await button('Auto').click()
  await expect.element(button('Auto')).toHaveAttribute('aria-pressed', 'false')
  // The switch itself has changed, yet the result still shows the cuts from before the input
  // broke.
  expect(resultText()).toBe(before)
})

test('a long text is read, cut and shown while the page goes on', async () => {
  const text = JSON.stringify(Array.from({ length: 3000 }, (_, id) => ({ id, bio: 'x'.repeat(120) })))
  await render(<Tool initialValue={text} />)
  await expect.element(page.getByText('Reading…')).toBeVisible()
  // Nothing can be copied until the text has been read, so the button is first disabled and then
  // enabled.
  await expect.element(button('Copy output')).toBeDisabled()
  await expect.element(button('Copy output')).toBeEnabled()
  await button('Auto').click()
  await expect.poll(resultText).toContain('[TRUNCATED]')
  // Each bio has 120 characters, above the threshold of 100, so there is one cut for each of the
  // 3000 records.
  await expect.element(page.getByText('3000 affected')).toBeVisible()
})

test('an owner that keeps what the tool tells is told changes alone', async () => {
  let told = 0
  function Owner() {
    const [, keep] = useState<TruncatorSurfaceState>()
    return (
      <Tool
        onSurfaceState={(state) => {
          // Keeping the state renders the owner again and hands down a new function. If that alone
          // made the tool tell its state, the two would go round without end; so one call is
          // expected at the start and one for Auto.
          told++
          keep(state)
        }}
      />
    )
  }
  await render(<Owner />)
  await expect.poll(resultText).toContain('short')
  const before = told
  await button('Auto').click()
  await expect.poll(resultText).toContain('[TRUNCATED]')
  expect([before, told]).toEqual([1, 2])
})
