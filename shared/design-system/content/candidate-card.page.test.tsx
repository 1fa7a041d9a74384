/*
 * Renders the card in a browser once per answer and checks how the article, the badge and the
 * control tell it. Each case ends with a click on No, which must be reported once as 'no', even
 * where that already was the answer.
 */
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CandidateCard, type CandidateCardProps } from './candidate-card'

const card = (props: Partial<CandidateCardProps>) => (
  <CandidateCard candidate={{ id: 'ada', name: 'Ada' }} value={null} data-row="7" {...props} />
)

// In the first row 'other' gives way to the skip; in the second, 'yes' wins over it.
test.for([
  ['other', true, 'skipped'],
  ['yes', true, 'yes'],
  ['no', false, 'no'],
  [null, false, 'open'],
] as const)('the answer %s (skipped: %s) is told as "%s"', async ([value, skipped, answer]) => {
  const onChange = vi.fn()
  await render(card({ value, skipped, onChange }))
  const article = named('article', 'Ada')
  await expect.element(article).toHaveAttribute('data-answer', answer)
  await expect.element(article).toHaveAttribute('data-row', '7')
  expect(page.getByText('Skipped for now').elements()).toHaveLength(answer === 'skipped' ? 1 : 0)
  await expect.element(named('group', 'Is this the one? Ada')).toBeVisible()
  await expect.element(button('Yes')).toHaveAttribute('aria-pressed', String(answer === 'yes'))
  await click(button('No'))
  expect(onChange.mock.calls).toEqual([['no']])
})
