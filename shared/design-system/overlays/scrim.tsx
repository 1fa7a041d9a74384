/*
 * Draws the sheet of colour that lies between a page and what stands over it, as a plain element
 * or as a button that can dismiss. Tone, blur and layer are looked up in the tables, and the
 * remaining props go to the element.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { ElementType, HTMLAttributes } from 'react'

const TONES = {
  dim: 'bg-(--orvek-overlay-scrim)',
  soft: 'bg-(--orvek-overlay-scrim-soft)',
  veil: 'bg-background/60',
  page: 'bg-background',
  clear: '',
}

const BLURS = {
  none: '',
  soft: 'backdrop-blur-[2px]',
  medium: 'backdrop-blur-sm',
  strong: 'backdrop-blur-lg',
  heavy: 'backdrop-blur-3xl',
}

/**
 * Used just while the scrim is covering; one that is not covering gets no layer class from here.
 */
const LAYERS = { none: '', base: 'z-30', overlay: 'z-50', top: 'z-[100]' }

interface ScrimProps extends HTMLAttributes<HTMLElement> {
  tone?: WordOf<typeof TONES>
  blur?: WordOf<typeof BLURS>
  layer?: WordOf<typeof LAYERS>
  center?: boolean
  /** Over the whole window. */
  covering?: boolean
  as?: ElementType
  /** Makes it a button, so that a press on it can close what it covers. */
  dismissLabel?: string
}

export function Scrim(props: ScrimProps) {
  const { tone, blur, layer, center, covering = true, as = 'div', dismissLabel, className, ...rest } = props
  // A label to dismiss with overrides `as`. What the press does is up to the caller's `onClick`,
  // which arrives through `rest`.
  const Element = dismissLabel ? 'button' : as
  // As a button it is left out of the Tab order by `tabIndex` -1. `rest` comes last, so the
  // caller's attributes replace these.
  return (
    <Element
      data-slot="scrim"
      {...(dismissLabel && { type: 'button', tabIndex: -1, 'aria-label': dismissLabel })}
      className={cn(
        ownValue(TONES, tone) ?? TONES.dim,
        ownValue(BLURS, blur),
        covering && ['fixed inset-0', ownValue(LAYERS, layer) ?? LAYERS.overlay],
        center && 'flex items-center justify-center',
        className,
      )}
      {...rest}
    />
  )
}
Scrim.displayName = 'Scrim'
