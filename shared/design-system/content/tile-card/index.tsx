/*
 * Draws large tiles that can be pressed, singly or in a titled grid. A tile is a box with the
 * pressable card filling it, and the tick box and the menu laid over its upper corners as siblings
 * of the card. The tile keeps no state: whether it is ticked comes from the caller, and changes go
 * back through `onCheckedChange`. The grid passes each entry of `cards` on as the props of one
 * tile.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import {
  CardsHeading,
  type CardTexts,
  PressableCard,
  type PressableCardProps,
  sizedIcon,
} from '@quendal/design-system/hue-cards/pressable-card'
import type { ReactNode } from 'react'

interface TileCardProps
  extends Pick<CardTexts, 'title' | 'description'>,
    Pick<PressableCardProps, 'onClick' | 'className'> {
  icon?: ReactNode
  /**
   * Passed to the pressable card as its `path`.
   */
  href?: string
  menu?: ReactNode
  select?: {
    /**
     * `indeterminate` can be shown but is not reported back.
     */
    readonly checked: boolean | 'indeterminate'
    /**
     * Receives a plain boolean: whatever the tick box reports other than `true` arrives as
     * `false`.
     */
    onCheckedChange(checked: boolean): void
    /**
     * Read out by screen readers; the tick box has no visible text.
     */
    readonly label: string
  }
}

/** A tall tile. Its tick box and menu stand beside the link, not in it: pressing them must not open it. */
export function TileCard({ icon, title, description, onClick, href, className, menu, select }: TileCardProps) {
  // `relative` makes this box the anchor for the tick box and the menu, which are placed
  // absolutely. `min-w-0` lets the tile shrink with its grid column instead of being held open by
  // long content. The caller's `className` lands here and not on the card inside.
  return (
    <div className={cn('relative h-64 min-w-0', className)}>
      <PressableCard
        path={href}
        onClick={onClick}
        data-orvek-tile-card=""
        className="focus-ring flex size-full flex-col items-center justify-center gap-6 overflow-hidden rounded-xl border-2 bg-muted p-6 text-center hover:border-primary"
      >
        {isGiven(icon) && <span className="text-primary-ink">{sizedIcon(icon, 48)}</span>}
        <span className="wrap-anywhere line-clamp-2 font-semibold text-title-3">{title}</span>
        {isGiven(description) && (
          <span className="wrap-anywhere line-clamp-2 text-muted-foreground text-sm">{description}</span>
        )}
      </PressableCard>
      {select && (
        <span data-tile-select="" className="absolute start-3 top-3 flex">
          <Checkbox
            checked={select.checked}
            aria-label={select.label}
            onCheckedChange={(checked) => select.onCheckedChange(checked === true)}
          />
        </span>
      )}
      {isGiven(menu) && (
        <span data-tile-menu="" className="absolute end-2 top-2">
          {menu}
        </span>
      )}
    </div>
  )
}

/** From the medium breakpoint on. */
const COLUMNS = new Map([
  [1, 'md:grid-cols-1'],
  [2, 'md:grid-cols-2'],
  [3, 'md:grid-cols-3'],
  [4, 'md:grid-cols-4'],
])

interface TileCardGridProps extends Pick<CardTexts, 'title' | 'description'> {
  cards: readonly TileCardProps[]
  /**
   * From 1 to 4; any other number, such as 5, has no entry in `COLUMNS` and gives two columns.
   */
  columns?: number
  className?: string
}

/**
 * Below the medium breakpoint the tiles stand in one column whatever `columns` says. Tiles are
 * keyed by their place, so after a reordering React reuses each one for whichever card now stands
 * there.
 */
export function TileCardGrid({ title, description, cards, columns = 2, className }: TileCardGridProps) {
  return (
    <section className={className}>
      <CardsHeading {...{ title, description }} className="mb-8 text-center" />
      <div className={cn('grid grid-cols-1 gap-6', COLUMNS.get(columns) ?? COLUMNS.get(2))}>
        {cards.map((card, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the cards have no key of their own, and no state.
          <TileCard key={index} {...card} />
        ))}
      </div>
    </section>
  )
}
