/*
 * Renders the plan and the inner list in a real browser page and checks the text, the current step
 * and the press handler as a user would meet them. Both tests compare whole lists, so order counts
 * as well as content.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NestedStepList, StepPlan } from '.'

/**
 * The last state is a name that each plain object inherits, so it shows that states are matched
 * against the table's own keys; the step must read as Waiting.
 */
const STEPS = [
  { key: 'read', title: 'Read', state: 'done' },
  { key: 'match', title: 'Match', state: 'running' },
  { key: 'write', title: 'Write', state: 'failed' },
  { key: 'mail', title: 'Mail', state: 'constructor' },
]

test('each step says its number and its state, and a press names it', async () => {
  const onStepPress = vi.fn()
  await render(<StepPlan steps={STEPS} onStepPress={onStepPress} />)
  const steps = page.getByRole('list', { name: 'Plan steps' }).getByRole('listitem')
  // A finished step shows a check in place of its number, so its text starts straight at the
  // spoken sentence.
  expect(steps.elements().map(({ textContent }) => textContent)).toEqual([
    'Step 1, Done.Read',
    '2Step 2, Running.Match',
    '!Step 3, Failed.Write',
    '4Step 4, Waiting.Mail',
  ])
  expect(steps.elements().map((step) => step.ariaCurrent)).toEqual([null, 'step', null, null])
  await page.getByRole('button', { name: 'Match' }).click()
  expect(onStepPress.mock.calls).toEqual([[STEPS[1], 1]])
})

test('a long list of inner steps shows its end', async () => {
  // Nine rows against the default limit of 6 leave 9 - 6 = 3 earlier ones, so the rows drawn begin
  // at Page 3.
  const rows = Array.from({ length: 9 }, (_, index) => ({ key: `${index}`, label: `Page ${index}`, tone: 'info' }))
  await render(<NestedStepList rows={rows} />)
  await expect.element(page.getByText('+3 earlier')).toBeVisible()
  expect(
    page
      .getByRole('listitem')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual([3, 4, 5, 6, 7, 8].map((number) => `Page ${number}`))
})
