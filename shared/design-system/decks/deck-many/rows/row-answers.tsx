// The end of a row: the answers it offers, or the one it was given.
import { AnswerGlyph } from '@quendal/design-system/deck-card/glyphs'
import { edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import type { CardChoice, DeckItem, Proposal } from '@quendal/design-system/deck-rules/records'
import { Undo2Glyph } from '@quendal/icons/glyphs'
import type { ProposalRowsProps } from './props'
import { recordOf } from './use-row-answers'
import type { Rows } from './use-rows'

interface RowAnswersProps {
  row: DeckItem
  proposal: Proposal | undefined
  rows: Rows
  props: ProposalRowsProps
}

/**
 * Shows either the given answer or the buttons, not both. The clicks go to press and takeBack of
 * useRowAnswers, which change the state this is drawn from.
 */
export function RowAnswers({ row, proposal, rows, props }: RowAnswersProps) {
  const { words, answerOf, press, takeBack } = rows.answers
  const answerId = answerOf(row)
  if (answerId !== undefined) {
    // An answer id without a record still shows: the id serves as label, and with no final mark
    // the answer can be taken back if the controller allows it.
    const answer = recordOf(row, answerId)
    const label = answer?.label ?? answerId
    return (
      <>
        <span className="orvek-sd-row-mark" data-tone={answer?.tone}>
          {label}
        </span>
        {!answer?.final && props.controller.canTakeBack(row.id) && (
          <button
            type="button"
            className="orvek-sd-row-takeback"
            aria-label={`Undo ${label}`}
            title="Undo"
            onClick={() => takeBack(row)}
          >
            <Undo2Glyph aria-hidden />
          </button>
        )}
      </>
    )
  }
  if (!proposal) return null
  // 'none' draws glyphs alone, 'auto' and a missing setting draw words, and other values pass
  // unchanged. In the 'icons' style the label is not drawn, so the button gets it as aria-label.
  const style = props.buttons === 'none' ? 'icons' : props.buttons === 'auto' ? 'words' : (props.buttons ?? 'words')
  return props.answersOf(proposal).map(({ id }) => {
    // answersOf decides which answers are offered and in what order, the row's own record how they
    // look. An id without a record, or a hidden one, is skipped.
    const choice = recordOf(row, id)
    if (!choice || choice.hidden) return null
    const edge = edgeOfAnswer(row.answers, id)
    // An answer on the right edge with shortcut 'a' announces 'a ArrowRight'; with neither
    // shortcut nor edge the attribute is left out.
    const arrow = edge === 'right' ? 'ArrowRight' : edge === 'left' ? 'ArrowLeft' : undefined
    const title = choice.title ?? choice.label
    return (
      <button
        key={id}
        type="button"
        className="orvek-sd-row-answer"
        data-tone={choice.tone}
        data-buttons={style}
        aria-keyshortcuts={[choice.shortcut, arrow].filter(Boolean).join(' ') || undefined}
        aria-pressed={words?.id === row.id && words.answer.id === id ? true : undefined}
        aria-label={style === 'icons' ? choice.label : undefined}
        title={choice.shortcut ? `${title} (${choice.shortcut.toUpperCase()})` : title}
        onClick={() => press(row, id)}
      >
        {style !== 'words' && <AnswerGlyph answer={choice} dir={edge} meaning />}
        {style !== 'icons' && choice.label}
      </button>
    )
  })
}

/** The options of an answer, of which one is pressed. */
export function RowOptions({ answer, onPick }: { answer: CardChoice; onPick(option: string): void }) {
  // The first option takes the focus, so the keyboard can go on from there. ProposalRow gives the
  // picked id as the answer's detail and closes the group only if give accepts it.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <div
      role="group"
      className="orvek-sd-row-options"
      aria-label={answer.label}
      data-tone={answer.tone}
      data-testid="swipe-deck-row-options"
    >
      {answer.options?.map((option, at) => (
        <button
          key={option.id}
          type="button"
          className="orvek-sd-row-answer orvek-sd-hit"
          // biome-ignore lint/a11y/noAutofocus: the person has just asked for these.
          autoFocus={at === 0}
          onClick={() => onPick(option.id)}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
}
