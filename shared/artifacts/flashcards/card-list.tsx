/*
 * Draws flashcards in one or two columns, each with its details below it where unified blocks are
 * on. The details call this list again for deeper cards, so cards can nest as deep as their data
 * goes. While another card is awaited, a placeholder follows the shown ones.
 */
import { cn } from '@quendal/design-system/cn'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { BookOpenGlyph } from '@quendal/icons/glyphs'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useFirstOfMany } from '../guide/first-of-many'
import { CardDetails } from './card-details'
import { FlashcardCard, type Layout } from './flashcard-card'
import type { Flashcard } from './flashcard-set'

interface CardListProps {
  cards: readonly Flashcard[]
  layout?: Layout
  /** Another card is on its way. */
  awaitsNext?: boolean
}

/**
 * A nested list passes only its cards: it has one column, awaits nothing and counts its indexes
 * from 0 again.
 */
export function CardList({ cards, layout = 'list', awaitsNext = false }: CardListProps) {
  const hasDetails = useUnifiedBlocks()
  // `first` holds the cards to draw now; `more` is placed below the grid, so it doesn't take up a
  // column.
  const [first, more] = useFirstOfMany(cards)
  return (
    <div className="@container">
      <div className={cn('grid grid-cols-1 items-start gap-3', layout === 'grid' && '@lg:grid-cols-2')}>
        {first.map((card, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: cards have no names, and only the last ones are added.
          <div key={index} className="min-w-0">
            <FlashcardCard card={card} index={index} layout={layout} />
            {hasDetails && <CardDetails card={card} drawDeeper={(deeper) => <CardList cards={deeper} />} />}
          </div>
        ))}
        {awaitsNext && (
          <div
            role="status"
            aria-label="Loading next flashcard"
            className="flex min-h-44 flex-col items-center justify-center gap-2 rounded-lg border border-border border-dashed text-label-secondary md:min-h-56"
          >
            <BookOpenGlyph className={cn('orvek-line-icon', MOTION_PULSE)} />
            Loading flashcard...
          </div>
        )}
      </div>
      {more}
    </div>
  )
}
