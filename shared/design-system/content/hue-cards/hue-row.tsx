/*
 * Draws rows tinted by the name of a colour, and a list that stacks them in one box under an
 * optional heading. HueList maps its items to HueRow, which looks up the tone and leaves the
 * choice of link, button or plain box to PressableCard. The list decides on the rules between
 * rows, since a row can't tell whether it is the last.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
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

export interface HueRowProps extends CardTexts, Pick<PressableCardProps, 'path' | 'onClick' | 'className'> {
  icon?: ReactNode
  color?: string
  rightIcon?: ReactNode
  showBorder?: boolean
  /**
   * Drops the rule under the row even when showBorder is true, so that it doesn't double the lower
   * border of the list's box.
   */
  isLast?: boolean
}

export function HueRow({
  title,
  icon,
  color,
  path,
  onClick,
  className,
  rightIcon = <ChevronRightGlyph className="size-4 rtl:-scale-x-100" />,
  showBorder = true,
  isLast = false,
  ...texts
}: HueRowProps) {
  // The rest holds description and descriptionNode; the second is used only when the first isn't
  // given.
  const description = descriptionOf(texts)
  return (
    <PressableCard
      {...{ path, onClick }}
      data-tone={hueTone(color)}
      className={cn(
        'orvek-hue-surface focus-ring flex w-full min-w-0 items-center gap-3 px-4 py-3 text-start',
        showBorder && !isLast && 'border-b',
        className,
      )}
    >
      {isGiven(icon) && <span className="orvek-hue-icon mb-0 size-9 shrink-0 rounded-lg">{sizedIcon(icon, 20)}</span>}
      <span className="min-w-0 flex-1">
        <span className="wrap-anywhere block font-medium text-sm">{title}</span>
        {isGiven(description) && (
          <span className="wrap-anywhere block text-footnote text-muted-foreground">{description}</span>
        )}
      </span>
      <span aria-hidden className="shrink-0 text-muted-foreground">
        {rightIcon}
      </span>
    </PressableCard>
  )
}

export interface HueListProps extends Pick<CardTexts, 'title' | 'description'> {
  /**
   * A showBorder or isLast set on an item has no effect, because the list passes its own after the
   * item's props.
   */
  items: readonly HueRowProps[]
  className?: string
  cardClassName?: string
  showBorders?: boolean
  /**
   * False removes the outer border, corners and shadow; the rules between rows stay.
   */
  showContainer?: boolean
}

export function HueList({
  title,
  description,
  items,
  className,
  cardClassName,
  showBorders = true,
  showContainer = true,
}: HueListProps) {
  return (
    <section className={className}>
      <CardsHeading {...{ title, description }} />
      <div className={cn(showContainer && 'overflow-hidden rounded-xl border shadow-xs')}>
        {items.map((item, index) => (
          <HueRow
            // biome-ignore lint/suspicious/noArrayIndexKey: the rows have no key of their own, and no state.
            key={index}
            {...item}
            showBorder={showBorders}
            isLast={index === items.length - 1}
            className={cn(cardClassName, item.className)}
          />
        ))}
      </div>
    </section>
  )
}
