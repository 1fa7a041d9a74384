/*
 * Draws text in the kit's fixed type styles and colours, and builds live regions. KitText looks
 * its variant and tone up in two class tables and lets the caller's classes and attributes come
 * last. KitText with `live` and KitLiveRegion take their attributes from one helper, so both
 * announce alike.
 */
import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ElementType } from 'react'

const VARIANTS = {
  'title-large': 'text-title-large',
  'title-1': 'text-title-1',
  'title-2': 'text-title-2',
  'title-3': 'text-title-3',
  headline: 'text-headline',
  body: 'text-body',
  callout: 'text-callout',
  subheadline: 'text-subheadline',
  footnote: 'text-footnote',
  caption: 'text-caption',
  'caption-2': 'text-caption-2',
} as const

const TONES = {
  primary: 'text-label',
  secondary: 'text-label-secondary',
  tertiary: 'text-label-tertiary',
  tint: 'text-tint',
  danger: 'text-system-red',
  warning: 'text-system-orange',
  success: 'text-system-green',
} as const

type Politeness = 'polite' | 'assertive'

/**
 * The role and `aria-live` agree: 'assertive' gives an alert, 'polite' a status.
 */
const liveAttributes = (politeness: Politeness) => ({
  role: politeness === 'assertive' ? 'alert' : 'status',
  'aria-live': politeness,
})

export interface KitTextProps extends ComponentProps<'span'> {
  variant?: keyof typeof VARIANTS
  tone?: keyof typeof TONES
  emphasized?: boolean
  mono?: boolean
  /** One line, ending in an ellipsis. */
  truncate?: boolean
  tabular?: boolean
  selectable?: boolean
  as?: ElementType
  /** Makes it a live region. */
  live?: Politeness
}

export function KitText({
  variant = 'body',
  tone = 'primary',
  emphasized,
  mono,
  truncate,
  tabular,
  selectable,
  as: Element = 'span',
  live,
  role,
  className,
  ...props
}: KitTextProps) {
  // The order of the spreads decides. An explicit `role` replaces the one from `live` but leaves
  // `aria-live` as it is, and a missing `role` must not be spread, or its undefined would wipe the
  // live role. `props` comes last and can override all of these.
  return (
    <Element
      data-slot="text"
      data-variant={variant}
      data-emphasized={emphasized ? '' : undefined}
      {...(live && liveAttributes(live))}
      {...(role && { role })}
      className={cn(
        VARIANTS[variant],
        TONES[tone],
        emphasized && 'font-semibold',
        mono && 'font-mono',
        truncate && 'min-w-0 truncate',
        tabular && 'tabular-nums',
        selectable && 'cursor-text select-text',
        className,
      )}
      {...props}
    />
  )
}

interface KitLiveRegionProps extends ComponentProps<'div'> {
  politeness?: Politeness
  as?: ElementType
}

export function KitLiveRegion({ politeness = 'polite', as: Element = 'div', ...props }: KitLiveRegionProps) {
  return <Element data-slot="live-region" {...liveAttributes(politeness)} {...props} />
}
