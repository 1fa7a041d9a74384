// A card's own text, word by word, with the stretches that are marked.
import { flag } from '@quendal/design-system/attributes'
import { answerRecordOf } from '@quendal/design-system/deck-rules/answers'
import { markAnswer, marksOf, wordsOf, wordsOfMark } from '@quendal/design-system/deck-rules/marks'
import type { DeckItem, DeckRules, DeckState } from '@quendal/design-system/deck-rules/records'
import { Fragment, type KeyboardEvent, type ReactNode } from 'react'

interface CardWordsProps {
  item: DeckItem
  state: DeckState
  rules: DeckRules
  /** Opens the marked words from the keyboard. */
  onOpenPart?(word: number): void
}

/**
 * Returns a flat list of nodes: a loose word is one entry, and a marked stretch is one focusable
 * span around its words. Every word carries its index in data-sd-t, inside a mark as well, so a
 * position means the same in both cases.
 */
export function CardWords({ item, state, rules, onOpenPart }: CardWordsProps) {
  const words = wordsOf(item.text)
  const marks = marksOf(state, item)
  const word = (at: number) => (
    <span className="orvek-sd-token" data-sd-t={at}>
      {words[at]}
    </span>
  )
  const drawn: ReactNode[] = []
  for (let at = 0; at < words.length; at++) {
    // Marks are matched by their start alone. Of two with the same start the first in the list is
    // drawn, and one that starts inside a stretch already drawn is passed over.
    const mark = marks.find(({ start }) => start === at)
    if (!mark) {
      drawn.push(
        <Fragment key={at}>
          {at > 0 && ' '}
          {word(at)}
        </Fragment>,
      )
      continue
    }
    const text = wordsOfMark(item.text, mark)
    const answer = answerRecordOf(rules, item, markAnswer(mark, state))
    // An answer labelled Fix with the category Tone gives "Fix · Tone". With neither, the label is
    // the marked text itself, and the aria-label then says it once instead of twice.
    const label = [answer?.label, ...mark.categories].filter(Boolean).join(' · ') || text
    const open = ({ key }: KeyboardEvent) => key === 'Enter' && onOpenPart?.(mark.start)
    drawn.push(
      <Fragment key={at}>
        {at > 0 && ' '}
        {/* biome-ignore lint/a11y/useSemanticElements: a button's words would not wrap with the sentence. */}
        <span
          role="button"
          tabIndex={0}
          className="orvek-sd-part"
          data-sd-part={mark.start}
          data-tone={answer?.tone}
          data-sd-part-label={label}
          data-sd-teach={flag(item.teachPhrase?.trim().toLowerCase() === text.toLowerCase())}
          aria-label={label === text ? text : `${text}: ${label}`}
          onKeyDown={open}
        >
          {words.slice(mark.start, mark.end + 1).map((_, offset) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a word is its place in the text.
            <Fragment key={offset}>
              {offset > 0 && ' '}
              {word(mark.start + offset)}
            </Fragment>
          ))}
        </span>
      </Fragment>,
    )
    // The end of a mark is inclusive, and the loop still adds one. For a mark from 2 to 4, at
    // becomes 4 and then 5; without this line words 3 and 4 would be drawn a second time.
    at = mark.end
  }
  return drawn
}
