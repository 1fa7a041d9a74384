/*
 * Decides how one side of a card is drawn. A face from the host wins outright, then the renderer
 * from DeckTextContext gets a chance, and a plain paragraph is the fallback. The back never goes
 * through CardWords, so marks exist on the front only.
 */
import { flag } from '@quendal/design-system/attributes'
import type { DeckItem, DeckRules, DeckState } from '@quendal/design-system/deck-rules/records'
import { type ReactNode, useContext } from 'react'
import { CardWords } from './card-words'
import { DeckTextContext } from './text-slot'

interface CardTextProps {
  item: DeckItem
  state: DeckState
  rules: DeckRules
  side?: 'front' | 'back'
  /** A host's own face, in place of the text. */
  face?: ReactNode
  isStaged: boolean
  onOpenPart?(word: number): void
}

/** What the card says: the host's face, its text as rich content, or its words, which can be marked. */
export function CardText({ item, state, rules, side, face, isStaged, onOpenPart }: CardTextProps) {
  const renderer = useContext(DeckTextContext)
  const isBack = side === 'back'
  const testId = isBack ? 'swipe-deck-back' : undefined
  if (face) {
    return (
      <div className="orvek-sd-hero" data-face="" data-testid={testId}>
        {face}
      </div>
    )
  }
  const text = isBack ? (item.back?.text ?? '') : item.text
  // Shared by the rich div and the paragraph. A text of 90 characters is not long, 91 to 220 sets
  // the plain flag, and 221 or more gives 'very'.
  const attributes = {
    className: 'orvek-sd-hero',
    'data-quoted': flag(item.quoted && !isBack),
    'data-testid': testId,
    'data-long': text.length > 220 ? 'very' : flag(text.length > 90),
  }
  // Staged cards and items with parts skip the renderer and keep the paragraph. An empty text or a
  // falsy result from render falls through to it too.
  const rich = !isStaged && text && !item.parts?.length && renderer?.render(text, { itemId: item.id, side })
  if (rich) {
    return (
      <div {...attributes} data-sd-rich="">
        {rich}
      </div>
    )
  }
  return (
    <p {...attributes}>
      {isBack ? text : <CardWords item={item} state={state} rules={rules} onOpenPart={onOpenPart} />}
    </p>
  )
}
