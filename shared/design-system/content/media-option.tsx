/*
 * Lays out a choice as a full-width outlined `Tile` in a row: a square box for the picture, then
 * the title, further lines and facts. The box stays even without media, so titles in a list start
 * at the same place.
 */
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Tile, type TileProps } from '@quendal/design-system/tile'
import { Children, type ReactNode } from 'react'

/**
 * These are set below, and the remaining props are spread last, so one let through would override
 * them.
 */
interface MediaOptionProps extends Omit<TileProps, 'title' | 'layout' | 'variant' | 'icon'> {
  /** A picture, or whatever else shows the choice. */
  media?: ReactNode
  title: ReactNode
  lines?: readonly ReactNode[]
  facts?: ReactNode
  /** The side of the media's box, in px. */
  size?: number
}

/** A choice with its picture beside it. */
export function MediaOption({ media, title, lines = [], facts, size = 48, className, ...props }: MediaOptionProps) {
  // Hidden from screen readers, so the choice has to be clear from its text.
  const picture = (
    <span
      data-media-option-media=""
      aria-hidden
      className="flex shrink-0 items-center justify-center overflow-hidden rounded-lg bg-muted"
      style={{ width: size, height: size }}
    >
      {media}
    </span>
  )
  // Title and lines each find their own direction, so a right-to-left title can stand above a
  // left-to-right line. `Children.map` gives the lines their keys.
  const text = (
    <span className="flex min-w-0 flex-col gap-0.5">
      <span
        data-media-option-title=""
        dir="auto"
        className="wrap-anywhere line-clamp-2 whitespace-normal text-headline"
      >
        {title}
      </span>
      {Children.map(lines.filter(isGiven), (line) => (
        <span dir="auto" className="truncate text-callout text-muted-foreground">
          {line}
        </span>
      ))}
      {isGiven(facts) && (
        <span className="flex flex-wrap items-center gap-2 text-footnote text-muted-foreground">{facts}</span>
      )}
    </span>
  )
  return (
    <Tile
      data-media-option=""
      layout="row"
      variant="outline"
      icon={picture}
      title={text}
      className={cn('w-full', className)}
      {...props}
    />
  )
}
