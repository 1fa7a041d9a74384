import type { DataAttributes, Word } from '@quendal/design-system/attributes'
import type { TapTargetLinkComponent } from '@quendal/design-system/link-slot'
import type { PressAction } from '@quendal/design-system/press'
import type { ButtonHTMLAttributes, ReactNode, Ref } from 'react'
import type { TapTooltipSettings } from '../tooltip'

export type TapGlyphTone = Word<'default' | 'muted' | 'primary' | 'destructive' | 'success' | 'warning' | 'info'>
export type TapSolidTone = Word<'primary' | 'destructive' | 'success' | 'warning' | 'neutral'>

export interface TapButtonProps
  extends Omit<ButtonHTMLAttributes<HTMLElement>, 'onClick'>,
    Pick<TapTooltipSettings, 'tooltip' | 'tooltipSide' | 'tooltipAlign'>,
    DataAttributes {
  /** Receives the box, whichever element that is. */
  ref?: Ref<HTMLElement> | Ref<HTMLButtonElement>
  icon?: ReactNode
  /** Without an `icon`: the glyph's shapes, on the 24-unit grid. */
  children?: ReactNode
  strokeWidth?: number
  label?: string
  /** On phones the label hides. */
  mobileIconOnly?: boolean
  /** While a promise that it answers is pending, the button is busy. Links take none. */
  onClick?: PressAction
  /** The name, and the tooltip when no other is given. */
  ariaLabel?: string
  /** Switches the button off, and says why. */
  disabledReason?: string | null
  href?: string
  target?: string
  rel?: string
  prefetch?: boolean
  linkComponent?: TapTargetLinkComponent
  as?: 'label'
  htmlFor?: string
  /** The glyph's colour and nothing else: the geometry is the style sheet's. */
  className?: string
  touchBox?: boolean
  tone?: TapGlyphTone
  badge?: number | 'dot' | 'muted-dot'
  badgeRoom?: boolean
  pressed?: boolean
  /** "glyph" leaves the pill of a pressed toggle as it is. */
  pressedLook?: 'glyph'
  loading?: boolean
  /** Such as "mod+k". */
  shortcut?: string
  chevron?: boolean
}

/** Colour classes for a solid pill. A tone wins over them. */
export interface TapSolidColors {
  bgColor?: string
  iconColor?: string
  hoverBgColor?: string
  activeBgColor?: string
}
