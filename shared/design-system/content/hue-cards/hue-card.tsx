/*
 * Draws a card tinted by the name of a colour, and a responsive grid of such cards under an
 * optional heading. HueCard turns the colour into a data-tone and hands path, external and onClick
 * to PressableCard, which chooses between a link, a button and a plain box. HueGrid passes its own
 * compact flag to the cards, so one switch changes both their form and the columns.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import { hueTone } from './hue-tone'
import {
  CardsHeading,
  type CardTexts,
  descriptionOf,
  PressableCard,
  type PressableCardProps,
  sizedIcon,
} from './pressable-card'

const PADDINGS = { xs: 'p-3', sm: 'p-4', md: 'p-5', lg: 'p-6', xl: 'p-8' }

export interface HueCardProps
  extends CardTexts,
    Pick<PressableCardProps, 'path' | 'external' | 'onClick' | 'className'> {
  icon?: ReactNode
  color?: string
  /**
   * An unknown word, or none, gives the md padding. The compact form takes no notice of it.
   */
  size?: WordOf<typeof PADDINGS>
  /** Only an icon with its title under it, as on a phone. */
  compact?: boolean
}

/**
 * Shared by both forms of the card and by the add button, so that they stack and centre their
 * content alike.
 */
const SHAPE_CLASS = 'flex flex-col items-center text-center'

/** A card in the tint of a colour. */
export function HueCard({ title, icon, color, size, compact = false, className, ...props }: HueCardProps) {
  // Takes the two texts out of what is spread on, since PressableCard passes the props it doesn't
  // use itself to the element it renders.
  const { description: _description, descriptionNode: _node, ...press } = props
  const description = descriptionOf(props)
  if (compact) {
    return (
      <PressableCard
        {...press}
        data-tone={hueTone(color)}
        className={cn('focus-ring w-full min-w-0 gap-1.5 rounded-xl', SHAPE_CLASS, className)}
      >
        <span className="orvek-hue-squircle mb-0 aspect-square h-auto w-full max-w-[62px] place-items-center rounded-[22%]">
          {sizedIcon(icon, 36)}
        </span>
        <span className="w-full truncate text-footnote">{title}</span>
      </PressableCard>
    )
  }
  return (
    <PressableCard
      {...press}
      data-tone={hueTone(color)}
      className={cn(
        'orvek-hue-card orvek-hue-surface focus-ring h-full w-full min-w-0 gap-3 rounded-xl shadow-xs',
        SHAPE_CLASS,
        ownValue(PADDINGS, size) ?? PADDINGS.md,
        className,
      )}
    >
      {isGiven(icon) && <span className="orvek-hue-icon mb-0 size-14">{sizedIcon(icon, 28)}</span>}
      <h3 className="wrap-anywhere font-semibold text-sm">{title}</h3>
      {isGiven(description) && <div className="wrap-anywhere text-muted-foreground text-sm">{description}</div>}
    </PressableCard>
  )
}

/** By the greatest number of columns. */
const COLUMNS = [
  'grid-cols-1',
  'grid-cols-1 sm:grid-cols-2',
  'grid-cols-1 sm:grid-cols-2 md:grid-cols-3',
  'grid-cols-1 sm:grid-cols-2 md:grid-cols-3 lg:grid-cols-4',
  'grid-cols-1 sm:grid-cols-2 md:grid-cols-3 lg:grid-cols-4 xl:grid-cols-5',
  'grid-cols-1 sm:grid-cols-2 md:grid-cols-3 lg:grid-cols-4 xl:grid-cols-6',
] as const

const MOST_COLUMNS = COLUMNS.length

/**
 * The count is rounded, held within 1 and 6, then lowered by one to make an index: 2.6 becomes 3
 * and picks index 2, 0 becomes 1 and picks index 0, 9 becomes 6 and picks index 5. NaN would come
 * through Math.min and Math.max unchanged and find no class, so it is caught first and gets the
 * widest layout.
 */
const columnsClass = (columns: number) =>
  COLUMNS[Number.isNaN(columns) ? MOST_COLUMNS - 1 : Math.min(MOST_COLUMNS, Math.max(1, Math.round(columns))) - 1]

export interface HueGridProps extends Pick<CardTexts, 'title' | 'description'> {
  items: readonly HueCardProps[]
  /**
   * Has no effect in a compact grid, which keeps four columns at every width.
   */
  columns?: number
  className?: string
  cardClassName?: string
  showAddButton?: boolean
  onAddButtonClick?(): void
  addButtonText?: string
  /**
   * Wins over a compact set on a single item, because it is passed after the item's own props.
   */
  compact?: boolean
}

export function HueGrid({
  title,
  description,
  items,
  columns = MOST_COLUMNS,
  className,
  cardClassName,
  showAddButton = false,
  onAddButtonClick,
  addButtonText = 'Add',
  compact = false,
}: HueGridProps) {
  return (
    <section className={className}>
      <CardsHeading {...{ title, description }} />
      <div className={cn('grid', compact ? 'grid-cols-4 gap-2' : ['gap-4', columnsClass(columns)])}>
        {items.map((item, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the cards have no key of their own, and no state.
          <HueCard key={index} {...item} compact={compact} className={cn(cardClassName, item.className)} />
        ))}
        {showAddButton && (
          <button
            type="button"
            className={cn(
              'focus-ring min-w-0 justify-center gap-2 rounded-xl border border-dashed p-3 text-muted-foreground text-sm hover:bg-fill-secondary',
              SHAPE_CLASS,
            )}
            onClick={() => onAddButtonClick?.()}
          >
            <span className="rounded-full bg-muted p-2">
              <PlusGlyph className="size-4" />
            </span>
            {addButtonText}
          </button>
        )}
      </div>
    </section>
  )
}
