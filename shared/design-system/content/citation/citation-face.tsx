/*
 * Draws the button of a citation in one of two faces: a small raised number within a text, or a
 * rounded chip with number, icon, name and suffix. Both faces share one set of classes and spread
 * the remaining button props last, so a popover trigger can pass its handlers and ARIA state
 * through to the real button. The look is a type of its own because the popover and its card take
 * their props from it too.
 */
import type { Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ComponentType, ReactNode } from 'react'

export interface CitationLook {
  number?: number | string | null
  /** The source's name. */
  label: string
  icon?: ComponentType<{ className?: string }>
  /** "marker" is the raised number inside a text; anything else the chip. */
  face?: Word<'marker' | 'chip'>
  /**
   * The marker falls back to the label here, as it shows nothing but the number. The chip already
   * shows its label and gets no title of its own.
   */
  chipTitle?: string
  /**
   * Drawn by the chip alone; the marker leaves it out, as it does the icon.
   */
  chipSuffix?: ReactNode
  chipClassName?: string
}

const SHARED =
  'focus-ring tap-floor inline-flex cursor-pointer items-center bg-muted tabular-nums hover:bg-fill-tertiary focus-visible:ring-1 focus-visible:ring-ring aria-busy:cursor-progress aria-expanded:bg-fill-tertiary'

/** The citation's button alone. */
export function CitationFace({
  number,
  label,
  icon: Icon,
  face,
  chipTitle,
  chipSuffix,
  chipClassName,
  className,
  ...props
}: CitationLook & ComponentProps<'button'>) {
  if (face === 'marker') {
    return (
      <sup className="-top-[0.45em] mx-px leading-none">
        <button
          type="button"
          data-citation-marker=""
          title={chipTitle ?? label}
          aria-label={`Source ${number ?? ''}: ${label}`}
          className={cn(
            SHARED,
            'h-3.5 min-w-3.5 justify-center rounded-sm px-0.75 font-medium text-caption-2 text-muted-foreground',
            chipClassName,
            className,
          )}
          {...props}
        >
          {number}
        </button>
      </sup>
    )
  }
  return (
    <button
      type="button"
      title={chipTitle}
      className={cn(
        SHARED,
        'h-6 max-w-[min(16rem,100%)] gap-1.5 rounded-full border px-2 align-middle text-footnote text-foreground',
        chipClassName,
        className,
      )}
      {...props}
    >
      {isGiven(number) && (
        <span className="-ms-1.25 grid h-4 min-w-4 shrink-0 place-items-center rounded-full bg-primary/12 px-0.5 font-semibold text-caption-2 text-primary-ink">
          {number}
        </span>
      )}
      {Icon && <Icon className="size-3 shrink-0 text-muted-foreground" />}
      <span className="truncate">{label}</span>
      {isGiven(chipSuffix) && <span className="shrink-0 whitespace-nowrap text-muted-foreground">{chipSuffix}</span>}
    </button>
  )
}
