/*
 * Turns the look props of a control button into `data-*` attributes, `aria-pressed` and a few
 * inline styles, and passes all other props through. Some props count only in company: they are
 * dropped unless the tone, variant, placement or missing width that they depend on is there. The
 * button spreads the result onto its root element, where the stylesheet picks it up.
 */
import { flag, type Word, type WordOf } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

/**
 * The `min()` keeps a limit from exceeding the parent: in a parent 100 pixels wide, "md" gives 100
 * pixels and not 10rem.
 */
const CONTROL_WIDTHS = {
  row: '100%',
  xs: 'min(6rem, 100%)',
  sm: 'min(8rem, 100%)',
  md: 'min(10rem, 100%)',
  lg: 'min(14rem, 100%)',
  xl: 'min(20rem, 100%)',
}

type StateTone = 'primary' | 'success' | 'info' | 'warning' | 'destructive'

type Placement =
  | 'toolbar'
  | 'cell-glyph'
  | 'inline'
  | 'media'
  | 'row'
  | 'reveal-glyph'
  | 'sheet-close'
  | 'sheet-back'
  | 'drawer-back'
  | 'strip'
  | 'column-head'
  | 'table-cell'
  | 'crumb'

/** The props of the control button that only become attributes; `control-button.css` draws them. */
export interface ControlButtonLook {
  variant?: Word<'outline' | 'quiet' | 'primary' | 'link' | 'success' | 'danger'>
  tone?: Word<'neutral' | StateTone>
  /** Washes the button in its tone. */
  lit?: boolean
  size?: Word<'xs' | 'sm' | 'chip' | 'block' | 'default' | 'lg' | 'icon'>
  /**
   * False is a toggle that is off; undefined or null is no toggle, and then `toggleAlone` is
   * ignored too.
   */
  pressed?: boolean
  /** A toggle that has no neighbours to be compared with, and so says more plainly that it is on. */
  toggleAlone?: boolean
  placement?: Word<Placement>
  /**
   * This, `mediaFrame` and `align` take effect only with the placement "media", and `gap` only
   * with "inline".
   */
  mediaFill?: Word<'none'>
  mediaFrame?: string
  align?: Word<'start' | 'center' | 'end'>
  gap?: Word<'none' | 'xs' | 'sm'>
  contentAlign?: Word<'start' | 'center' | 'end' | 'between'>
  underlined?: boolean
  italic?: boolean
  capsule?: boolean
  /**
   * Any width given here switches off both `maxWidth` and `minWidth`, attribute and style alike.
   */
  width?: Word<'full' | 'fill'> | WordOf<typeof CONTROL_WIDTHS>
  maxWidth?: WordOf<typeof CONTROL_WIDTHS>
  minWidth?: WordOf<typeof CONTROL_WIDTHS>
  glyphTone?: Word<StateTone>
  ink?: Word<'muted'>
  removes?: boolean
  hero?: boolean
  hideOnRowHover?: boolean
  wrap?: boolean
  adminDoor?: boolean
  style?: CSSProperties
}

/** The element's attributes: those that the look gives, overlaid by all other props. */
export function lookAttributes<Props extends ControlButtonLook>({
  variant = 'outline',
  tone,
  lit,
  size,
  pressed,
  toggleAlone,
  placement,
  mediaFill,
  mediaFrame,
  align,
  gap,
  contentAlign,
  underlined,
  italic,
  capsule,
  width,
  maxWidth,
  minWidth,
  glyphTone,
  ink,
  removes,
  hero,
  hideOnRowHover,
  wrap,
  adminDoor,
  style,
  ...others
}: Props) {
  const toned = tone != null && tone !== 'neutral'
  const limits = width == null ? { maxWidth, minWidth } : {}
  // Falsy when no prop needs an inline style, so the caller's `style` is then passed on as the
  // same object. `ownValue` gives undefined for a word that is not in the table, even for an
  // inherited name such as "constructor".
  const ownStyle = (italic || capsule || limits.maxWidth || limits.minWidth) && {
    fontStyle: italic ? 'italic' : undefined,
    '--orvek-control-radius': capsule ? 'var(--orvek-control-capsule)' : undefined,
    maxWidth: ownValue(CONTROL_WIDTHS, limits.maxWidth),
    minWidth: ownValue(CONTROL_WIDTHS, limits.minWidth),
  }
  // The order decides who wins. The caller's `style` is spread over the look's, so an "oblique"
  // beats `italic`, and `others` comes last, so a `data-size` passed directly replaces the one
  // from `size`.
  return {
    'data-orvek-control': 'button',
    'data-variant': variant,
    ...(toned && { 'data-tone': tone, 'data-lit': flag(lit) }),
    'data-size': size,
    ...(pressed != null && {
      'aria-pressed': pressed,
      'data-pressed': String(pressed),
      'data-toggle': toggleAlone ? 'alone' : undefined,
    }),
    'data-placement': placement,
    ...(placement === 'table-cell' && { 'data-orvek-cell-control': '' }),
    ...(placement === 'media' && { 'data-media-fill': mediaFill, 'data-media-frame': mediaFrame, 'data-align': align }),
    ...(placement === 'inline' && { 'data-gap': gap }),
    'data-content-align': contentAlign,
    'data-underline': underlined && variant === 'link' ? 'always' : undefined,
    'data-italic': flag(italic),
    'data-capsule': flag(capsule),
    'data-width': width,
    'data-max-width': limits.maxWidth,
    'data-min-width': limits.minWidth,
    'data-glyph-tone': glyphTone,
    'data-ink': ink,
    'data-delete': flag(removes),
    'data-hero': flag(hero),
    'data-hide-on-row': flag(hideOnRowHover),
    'data-wrap': flag(wrap),
    'data-orvek-admin-door': flag(adminDoor),
    style: ownStyle ? ({ ...ownStyle, ...style } as CSSProperties) : style,
    ...others,
  }
}
