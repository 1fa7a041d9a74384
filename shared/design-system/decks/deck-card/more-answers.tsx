/*
 * Renders the row of extra answer buttons on a card, behind whatever tools the host passes in.
 * Hidden answers are left out, and a press hands the whole answer object to `onChoose`. The row
 * keeps no state, so the suggested mark and the key hints follow directly from the props.
 */
import { flag } from '@quendal/design-system/attributes'
import type { CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'
import type { ReactNode } from 'react'
import { AnswerGlyph } from './glyphs'

interface MoreAnswersProps {
  item: DeckItem
  /** Whether buttons tell their keys. */
  keys: boolean
  tools?: ReactNode
  onChoose(answer: CardChoice): void
}

/** The answers that have no edge, after the host's tools. */
export function MoreAnswers({ item, keys, tools, onChoose }: MoreAnswersProps) {
  const more = item.more.filter(({ hidden }) => !hidden)
  // Tools alone keep the row, even when all answers are hidden.
  if (more.length === 0 && !tools) return null
  return (
    <div className="orvek-sd-more">
      {tools}
      {more.map((answer) => (
        <button
          key={answer.id}
          type="button"
          className="orvek-sd-more-answer"
          data-sd-choice=""
          data-tone={answer.tone}
          data-suggested={flag(answer.id === item.suggested)}
          aria-keyshortcuts={keys ? answer.shortcut : undefined}
          title={keys && answer.shortcut ? `${answer.label} (${answer.shortcut.toUpperCase()})` : answer.label}
          onClick={() => onChoose(answer)}
        >
          <AnswerGlyph answer={answer} meaning />
          {answer.label}
        </button>
      ))}
    </div>
  )
}
