/*
 * Runs the pick list and the identity in a browser, finding things by role and name as assistive
 * technology would. The spies only record, and the list keeps no answer of its own, so the tests
 * hand answers back through rerender. The identity is checked by its whole text, which also fixes
 * the order of its parts.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CandidateIdentity, CandidatePickList, type CandidatePickListProps } from '.'

/**
 * Without `exact` a part of a name would do, and "This one: Jane 1" is also the start of "This
 * one: Jane 10".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Id and name share an index counted from 0, so a pickedId of "1" means Jane 1, the second row.
 */
const people = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: `${index}`, name: `Jane ${index}`, href: 'example.com' }))

/**
 * Fills in the required props with two people and no answer. The spread comes last, so a test can
 * replace any of them.
 */
function List(props: Partial<CandidatePickListProps>) {
  return (
    <CandidatePickList
      title="Who is it?"
      candidates={people(2)}
      pickedId={null}
      onPick={vi.fn()}
      onNone={vi.fn()}
      {...props}
    />
  )
}

test('a list shows twelve until all are asked for, and then leaves the keyboard on the next', async () => {
  const { container } = await render(<List candidates={people(20)} status="20 found" />)
  const rows = () => container.querySelectorAll('[data-candidate]').length
  expect(rows()).toBe(12)
  await expect.element(page.getByRole('region', { name: 'Who is it?', exact: true })).toBeVisible()
  await button('Show all 20').click()
  expect(rows()).toBe(20)
  // Twelve rows showed Jane 0 to Jane 11, which makes Jane 12 the first one that was hidden.
  await expect.element(page.getByRole('group', { name: 'Jane 12', exact: true })).toHaveFocus()
  await expect.element(button('Show all 20')).not.toBeInTheDocument()
})

test('an answer is reported, and dims the others', async () => {
  const [onPick, onNone] = [vi.fn(), vi.fn()]
  const { container, rerender } = await render(<List {...{ onPick, onNone }} />)
  await button('This one: Jane 1').click()
  await button('None of these').click()
  // toEqual compares by content, so a freshly built person matches. The empty inner list says that
  // onNone was called once and without the click event.
  expect([onPick.mock.calls, onNone.mock.calls]).toEqual([[[people(2)[1]]], [[]]])

  const dimmed = () => [...container.querySelectorAll('[data-dimmed]')].map((row) => row.ariaLabel)
  await rerender(<List pickedId="1" />)
  expect(dimmed()).toEqual(['Jane 0'])
  await expect.element(button('This one: Jane 1')).toHaveAttribute('aria-pressed', 'true')
  // These props replace the earlier ones as a whole. pickedId is null again, so it is `none` alone
  // that dims both rows.
  await rerender(<List none onMore={vi.fn()} busy />)
  expect(dimmed()).toEqual(['Jane 0', 'Jane 1'])
  await expect.element(button('More')).toBeDisabled()
  await rerender(<List candidates={[]} />)
  await expect.element(page.getByText('Nothing found yet')).toBeVisible()
})

test('an identity says what is known', async () => {
  const candidate = { id: '1', name: 'Jane', handle: '@jane', followers: 12_345, followersLabel: 'members' }
  const { container, rerender } = await render(<CandidateIdentity candidate={{ ...candidate, verified: true }} />)
  // The first J is the fallback's initial, as there is no picture. The verified mark adds a name
  // but no text.
  expect(container.textContent).toBe('JJane@jane · 12.3k members')
  await expect.element(page.getByRole('img', { name: 'Verified' })).toBeVisible()
  await rerender(<CandidateIdentity candidate={{ id: '1', handle: '@jane' }} />)
  // Without a name the handle becomes the label and isn't repeated below it, and the initial skips
  // the @.
  expect(container.textContent).toBe('J@jane')
})
