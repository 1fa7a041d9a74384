/*
 * Drives the review of a pending change as a person would, through its buttons, menu and folded
 * lists. One test follows the answers until the commit button opens up, the other looks at
 * affected items and then narrows the view to a few questions.
 */
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type ChangeAnswers, type ChangePreview, ReviewChanges, type ReviewChangesProps } from '.'

const NOTE = { id: 'n', title: 'Notes', type: 'doc' }
/**
 * The first question has a suggestion and ways out, the second has neither. Accepting suggestions
 * therefore cannot complete the answers alone.
 */
const PREVIEW: ChangePreview = {
  verb: 'delete',
  roots: [NOTE],
  groups: [{ action: 'archive', noun: 'Order', count: 2, sample: [NOTE] }],
  questions: [
    {
      id: 'keep',
      kind: 'keep',
      prompt: 'Keep the invoices?',
      options: [{ value: 'k', label: 'Keep', consequence: 'They stay.' }],
      way_out: [
        { value: 'skip', label: 'Later' },
        { value: 'a', label: 'Archive them' },
        { value: 'o', label: 'Ask the owner' },
      ],
      suggested: 'k',
    },
    { id: 'b', kind: 'keep', prompt: 'Tell the others?', options: [{ value: 'y', label: 'Tell' }] },
  ],
}

/**
 * Keeps the answers in state, because the component only reports them. The callback is taken out
 * of the props so that the final spread cannot replace the handler that stores answers.
 */
function Review({ onAnswer, ...props }: Partial<ReviewChangesProps>) {
  const [answers, setAnswers] = useState<ChangeAnswers>({})
  return (
    <ReviewChanges
      preview={PREVIEW}
      answers={answers}
      onAnswer={(id, value) => {
        onAnswer?.(id, value)
        // The updater form matters when several suggestions arrive in one press: each call builds
        // on the one before.
        setAnswers((now) => ({ ...now, [id]: value }))
      }}
      onOpenItem={() => {}}
      onCommit={() => {}}
      onCancel={() => {}}
      {...props}
    />
  )
}

test('the change waits for every answer, of which one may be a way out', async () => {
  const onAnswer = vi.fn()
  const onCommit = vi.fn()
  await render(<Review onAnswer={onAnswer} onCommit={onCommit} />)
  await expect.element(button('Archive')).toBeDisabled()
  await click(button('Accept suggestions'))
  await expect.element(page.getByText('They stay.')).toBeVisible()
  // Pressing the answer already chosen takes it back, which is the null in the calls below.
  await click(button('Keep'))
  await click(button('Archive them'))
  await click(button('Other').first())
  await click(page.getByRole('menuitem', { name: 'Ask the owner' }))
  await click(button('Tell'))
  await click(button('Archive'))
  expect(onCommit).toHaveBeenCalledOnce()
  expect(onAnswer.mock.calls).toEqual([
    ['keep', 'k'],
    ['keep', null],
    ['keep', 'a'],
    ['keep', 'o'],
    ['b', 'y'],
  ])
})

test('what is affected can be looked at, and some questions can be asked again', async () => {
  const onOpenItem = vi.fn()
  const { rerender } = await render(<Review onOpenItem={onOpenItem} />)
  await click(page.getByText('Show which'))
  await click(button('Notes').last())
  await click(button('Open Notes in a new tab').first())
  expect(onOpenItem.mock.calls).toEqual([
    [NOTE, 'peek'],
    [NOTE, 'tab'],
  ])
  const onBack = vi.fn()
  // No question has the id "gone", so it is dropped and the heading counts one.
  await rerender(<Review focus={{ questionIds: ['b', 'gone'], onBack }} />)
  await expect.element(page.getByRole('heading')).toHaveTextContent('1 more question')
  expect(page.getByText('Keep the invoices?').query()).toBeNull()
  await click(button('Back'))
  expect(onBack).toHaveBeenCalledOnce()
})
