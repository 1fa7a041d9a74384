/*
 * Draws the review that is shown before things are archived or moved, from two sample previews. A
 * preview says what would happen, and the wrapper collects the answers to its questions by
 * question id. Opening an item, committing and cancelling go to a shared sample function, so
 * nothing is carried out. Each review keeps its own answers, even where two use the same preview.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  type ChangeAnswers,
  type ChangePreview,
  ReviewChanges,
  type ReviewChangesProps,
} from '@quendal/design-system/review-changes'
import { BoxesGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Reviews of changes'

/**
 * The first two share a name, so only their ids, '0' and '1', and their types tell them apart.
 */
const NOTES = ['Packing list', 'Packing list', LONG_NAME].map((name, index) => ({
  id: `${index}`,
  title: name,
  type: index === 1 ? 'task' : 'doc',
}))
/**
 * The suggested value has to match one of the options. The sample holds one item while the count
 * says 4, so the count cannot be taken from the sample's length.
 */
const QUESTIONS = [
  {
    id: 'invoices',
    kind: 'keep',
    prompt: 'Keep the invoices that belong to these orders?',
    options: [
      { value: 'keep', label: 'Keep them', consequence: 'They stay where they are, without their orders.' },
      { value: 'archive', label: 'Archive them too' },
    ],
    way_out: [
      { value: 'ask', label: 'Ask the owner' },
      { value: 'skip', label: 'Decide later' },
    ],
    suggested: 'keep',
    items: { sample: NOTES.slice(0, 1), count: 4 },
  },
]

/**
 * The groups range from an estimated count with a sample to a bare count, and the warnings from a
 * full message to a kind alone. The verb is 'delete' although two of the groups say 'archive', so
 * the two are set independently.
 */
const ARCHIVE: ChangePreview = {
  verb: 'delete',
  roots: NOTES.slice(0, 2),
  groups: [
    { action: 'archive', noun: 'Order', count: 1234, count_is_estimate: true, sample: NOTES },
    { action: 'archive', noun: 'Category', count: 3 },
    { action: 'stay', noun: 'Customers', count: 12, sample: NOTES.slice(0, 1) },
  ],
  warnings: [
    { kind: 'in_use', severity: 'alarm', message: 'Two people are working in it now.', count: 2 },
    { kind: 'hint', severity: 'info', message: 'It was changed today.' },
    { kind: 'kept_in_use', count: 2, items: NOTES.slice(0, 1) },
    { kind: 'decided_automatically', count: 5 },
    { kind: 'unchecked_embeds' },
  ],
  questions: QUESTIONS,
}

/**
 * Has no questions, but tells who loses and who gains access. One group is named in the style of a
 * database table and another in plain words, to compare how both nouns read.
 */
const MOVE: ChangePreview = {
  verb: 'move',
  roots: NOTES.slice(0, 1),
  target_organization: { name: 'Harbor & Pine' },
  groups: [
    { action: 'move', noun: 'public.note_items', count: 2, sample: NOTES },
    { action: 'move', noun: 'Note items', count: 3 },
  ],
  access: {
    from: { name: 'Northwind' },
    to: { name: 'Harbor & Pine' },
    roots: 1,
    lose: { count: 4, at_least: true },
    gain: { admins: 1, members: 9, member_level: 'viewer' },
    stays: { published: 'link' },
  },
}

/**
 * The preview is required and every other prop is optional; what is given replaces the default,
 * because it is spread last.
 */
function Review(props: Partial<ReviewChangesProps> & Pick<ReviewChangesProps, 'preview'>) {
  // Starts empty, so a suggestion does not count as an answer until onAnswer is called.
  const [answers, setAnswers] = useState<ChangeAnswers>({})
  // The update builds on the latest answers rather than those of this render, so two answers given
  // in quick succession are both kept. Choosing 'keep' gives { invoices: 'keep' }, and a second
  // choice for the same question replaces the first.
  return (
    <ReviewChanges
      className="w-full max-w-xl"
      answers={answers}
      onAnswer={(id, value) => setAnswers((now) => ({ ...now, [id]: value }))}
      onOpenItem={work}
      onCommit={work}
      onCancel={work}
      {...props}
    />
  )
}

export default function Reviews() {
  // The last example names its question by id, which has to match the one in QUESTIONS.
  return (
    <>
      <Example title="To archive">
        <Review preview={ARCHIVE} />
      </Example>
      <Example title="To move">
        <Review
          preview={MOVE}
          notice="The move takes a few minutes."
          actions={<Button variant="quiet">Settings</Button>}
          renderPicture={() => <BoxesGlyph />}
        />
      </Example>
      <Example title="One more question">
        <Review preview={ARCHIVE} focus={{ questionIds: ['invoices'], onBack: work }} />
      </Example>
    </>
  )
}
