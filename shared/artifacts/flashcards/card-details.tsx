/*
 * Shows what a flashcard holds besides its two sides: facts such as topic and tags, and buttons
 * that open a longer explanation or deeper cards. The facts are read from loosely typed details,
 * so each is checked before it is used. Deeper cards are handed back to the caller to be drawn,
 * and their own subcards are worked out only when the section opens, one level at a time.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { Button } from '@quendal/design-system/control-button'
import { capitalize } from '@quendal/kit/capitalize'
import { countedNoun } from '@quendal/kit/format'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { type ReactNode, useState } from 'react'
import { deeperCardsOf, type Flashcard } from './flashcard-set'

/**
 * Each run of underscores or hyphens becomes one blank, so 'multiple__choice' is read as 'multiple
 * choice' before it is capitalized.
 */
const inWords = (key: string) => capitalize(key.replace(/[_-]+/g, ' ').trim())

interface CardDetailsProps {
  card: Flashcard
  /**
   * The caller gives the way to draw a list, so this component needs no knowledge of the list that
   * contains it.
   */
  drawDeeper(cards: readonly Flashcard[]): ReactNode
}

export function CardDetails({ card, drawDeeper }: CardDetailsProps) {
  const { additionalDetails = {}, subcards } = card
  // The two sections open independently, and each card keeps its own state.
  const [isExplained, setExplained] = useState(false)
  const [isDeep, setDeep] = useState(false)
  // Blank details end up as an empty string, so the checks below can treat them like absent ones.
  const textOf = (name: string) => stringOrEmpty(additionalDetails[name]).trim()
  const topic = textOf('topic')
  const explanation = textOf('detailed_explanation')
  const words = [textOf('difficulty'), textOf('card_kind')].filter(Boolean).map(inWords)
  // Tags count only as an array; a single string gives none. Blank entries are dropped, so no
  // empty badge appears.
  const tags = (Array.isArray(additionalDetails.tags) ? additionalDetails.tags : [])
    .map((tag) => stringOrEmpty(tag).trim())
    .filter(Boolean)
  const badges = [...words, ...tags]
  const hasFacts = topic !== '' || badges.length > 0
  const hasMore = explanation !== '' || subcards.length > 0
  // Without facts or buttons nothing is drawn, not even the padding of the wrapper.
  if (!hasFacts && !hasMore) return null
  return (
    <div data-flashcard-details="" className="flex min-w-0 flex-col gap-1.5 px-1 pt-1.5 text-footnote">
      {hasFacts && (
        <div className="flex flex-wrap items-center gap-1.5">
          {topic && (
            <span data-flashcard-topic="" className="text-label-secondary">
              <RichContentInline source={topic} />
            </span>
          )}
          {badges.map((badge, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two may say the same.
            <ControlBadge key={index}>{badge}</ControlBadge>
          ))}
        </div>
      )}
      {hasMore && (
        <div className="-mx-1 flex flex-wrap gap-1">
          {explanation && (
            <Button variant="quiet" aria-expanded={isExplained} onClick={() => setExplained(!isExplained)}>
              Explanation
            </Button>
          )}
          {subcards.length > 0 && (
            <Button variant="quiet" aria-expanded={isDeep} onClick={() => setDeep(!isDeep)}>
              {countedNoun(subcards.length, 'deeper card')}
            </Button>
          )}
        </div>
      )}
      {explanation && isExplained && (
        <div data-flashcard-explanation="">
          <RichContent level="standard" source={explanation} />
        </div>
      )}
      {subcards.length > 0 && isDeep && (
        <div data-flashcard-deeper="">
          {drawDeeper(subcards.map((deeper) => ({ ...deeper, subcards: deeperCardsOf(deeper.additionalDetails) })))}
        </div>
      )}
    </div>
  )
}
