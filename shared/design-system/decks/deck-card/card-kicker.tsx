/*
 * Draws a card's top line from its kicker and tag plus whatever nodes the caller passes in. The
 * info node has no fixed place: it follows the kicker when there is one, and otherwise comes after
 * the tag.
 */
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { CheckGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

interface CardKickerProps {
  item: Pick<DeckItem, 'kicker' | 'tag'>
  info?: ReactNode
  actions?: ReactNode
  /** The button that opens the details. */
  details?: ReactNode
}

/** The line above the text; nothing without anything in it. */
export function CardKicker({ item, info, actions, details }: CardKickerProps) {
  const { kicker, tag } = item
  // Leaving early keeps an empty wrapper div out of the card when all five parts are falsy.
  if (!kicker && !tag && !actions && !info && !details) return null
  const shownInfo = info && <span className="orvek-sd-info">{info}</span>
  return (
    <div className="orvek-sd-kicker">
      {kicker && <span className="orvek-sd-kicker-text">{kicker}</span>}
      {kicker && shownInfo}
      {tag && (
        <span className="orvek-sd-tag">
          <CheckGlyph aria-hidden />
          {tag}
        </span>
      )}
      {!kicker && shownInfo}
      {(actions || details) && (
        <span className="orvek-sd-actions">
          {actions}
          {details}
        </span>
      )}
    </div>
  )
}
