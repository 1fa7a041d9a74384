/*
 * Draws a card's answers as a row of buttons: those on the edges first, in a fixed order, then the
 * rest. With identity on, the buttons get letters; with a reveal, they show verdicts and clicks no
 * longer reach onChoose.
 */
import { flag } from '@quendal/design-system/attributes'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { CardChoice, EdgeMap } from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import type { ReactNode } from 'react'
import { AnswerGlyph } from './glyphs'

const CHOICE_ORDER = ['up', 'right', 'down', 'left'] as const

export interface QuizReveal {
  readonly chosen: string
  readonly correct: readonly string[]
}

interface ChoicesRowProps {
  keyMap: EdgeMap
  more: readonly CardChoice[]
  labels: DeckLabels
  keys: boolean
  /** Marks the choices A, B, C. */
  identity?: boolean
  reveal?: QuizReveal
  drawChoice?(answer: CardChoice): ReactNode
  onChoose(answer: CardChoice, direction: Direction | null): void
}

const titleOf = ({ label, shortcut }: CardChoice, keys: boolean) =>
  keys && shortcut ? `${label} (${shortcut.toUpperCase()})` : label

export function ChoicesRow({ keyMap, more, labels, keys, identity, reveal, drawChoice, onChoose }: ChoicesRowProps) {
  // Edges without an answer drop out here. The cast widens the direction so that these entries can
  // share a list with the ones below, whose direction is null.
  const onEdges = CHOICE_ORDER.flatMap((direction) => {
    const answer = keyMap[direction]
    return answer ? [{ answer, direction: direction as Direction | null }] : []
  })
  // With identity on, answers that can take a letter move ahead of the requeue ones, which keeps
  // the letters together among the extra answers. Without it, the order of more stays as given.
  const identified = identity ? more.filter((answer) => !answer.requeue && !answer.hidden) : []
  const others = more.filter((answer) => !answer.hidden && !identified.includes(answer))
  const entries = [...onEdges, ...[...identified, ...others].map((answer) => ({ answer, direction: null }))]
  let letters = 0

  return entries.map(({ answer, direction }) => {
    // A requeue answer gets no letter and uses none up. Answers on up, right (requeue) and down
    // get 0, undefined and 1, drawn as A, a glyph and B.
    const letter = identity && !answer.requeue ? letters++ : undefined
    const isRight = reveal?.correct.includes(answer.id)
    const isChosen = reveal?.chosen === answer.id
    // Right is tested before chosen, so a correct pick reads 'right', and so does a correct answer
    // that was not picked. Only a chosen miss is 'wrong'.
    const verdict = reveal && (isRight ? 'right' : isChosen ? 'wrong' : 'other')
    const word = isRight ? labels.revealAnswer : verdict === 'wrong' ? labels.revealYours : undefined
    const face = drawChoice?.(answer)
    // The key includes the direction because one answer may stand on two edges and then has two
    // buttons. After a reveal the button is only aria-disabled, so it can still take focus, and
    // the click handler itself checks for the reveal.
    return (
      <button
        key={`${answer.id} ${direction}`}
        type="button"
        className="orvek-sd-choice"
        data-sd-choice=""
        data-dir={direction ?? undefined}
        data-tone={letter === undefined ? answer.tone : undefined}
        data-identity={letter}
        data-later={flag(answer.requeue)}
        data-verdict={verdict}
        data-chosen={flag(isChosen)}
        aria-disabled={reveal ? true : undefined}
        aria-label={face ? [answer.label, word].filter(Boolean).join(', ') : undefined}
        aria-keyshortcuts={keys ? answer.shortcut : undefined}
        title={titleOf(answer, keys)}
        onClick={() => !reveal && onChoose(answer, direction)}
      >
        {letter !== undefined && (
          <b className="orvek-sd-choice-letter" aria-hidden>
            {String.fromCharCode(65 + letter)}
          </b>
        )}
        {letter === undefined && <AnswerGlyph answer={answer} meaning />}
        <span className="orvek-sd-choice-label">{face ?? answer.label}</span>
        {word && <em className="orvek-sd-choice-verdict">{word}</em>}
      </button>
    )
  })
}
