import type { Word, WordOf } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

/** The room at the top of the window for the page's header. */
const HEADER_REM = 2.5

const WIDTHS = {
  sm: '24rem',
  md: '28rem',
  lg: '32rem',
  xl: '36rem',
  '2xl': '42rem',
  '3xl': '48rem',
  '4xl': '56rem',
  full: '100%',
}

/** In percent of the window. */
const HEIGHTS = { sm: 20, md: 40, lg: 60, xl: 70, '2xl': 80, '3xl': 85, '4xl': 90, full: 100 }

const SPACINGS = { '0': 0, '1': 0.25, '2': 0.5, '3': 0.75, '4': 1, '5': 1.25, '6': 1.5, '8': 2 }

export interface SheetPlace {
  position: 'right' | 'left' | 'top' | 'bottom' | 'center'
  width?: WordOf<typeof WIDTHS>
  height?: Word<keyof typeof HEIGHTS | 'auto'>
  /** Between the sheet and the window's edges, in steps of 0.25 rem. */
  spacing?: WordOf<typeof SPACINGS>
  /** The phone form. */
  isMobile?: boolean
  /** Leaves the room for the page's header free. */
  respectHeader?: boolean
}

export const hasSpacing = (spacing: SheetPlace['spacing']): boolean => Boolean(ownValue(SPACINGS, spacing))

/** Where a sheet stands, and how large it may become. */
export function sheetBox(place: SheetPlace): CSSProperties {
  const { position, width, isMobile, respectHeader } = place
  const band = respectHeader ? HEADER_REM : 0
  if (isMobile) {
    const edges = { left: 0, right: 0, bottom: 0 }
    return position === 'bottom' ? { ...edges, maxHeight: '90dvh' } : { ...edges, top: `${band}rem` }
  }
  const gap = ownValue(SPACINGS, place.spacing) ?? 0
  const side = `${gap}rem`
  const top = `${band + gap}rem`
  const isWide = (position === 'top' || position === 'bottom') && (width ?? 'md') === 'md'
  const widest = isWide ? WIDTHS.full : (ownValue(WIDTHS, width) ?? WIDTHS.md)
  const size = { width: '100%', maxWidth: gap ? `min(${widest}, 100% - ${gap * 2}rem)` : widest }
  if (position === 'left' || position === 'right') return { ...size, top, bottom: side, [position]: side }

  const percent = ownValue(HEIGHTS, place.height) ?? (position === 'center' ? 85 : 50)
  const highest = band ? `calc(${percent}dvh - ${band}rem)` : `${percent}dvh`
  const isFitted = ownValue(HEIGHTS, place.height) === undefined
  const box = { ...size, maxHeight: highest, height: isFitted ? 'fit-content' : highest, marginInline: 'auto' }
  if (position === 'center') return { ...box, inset: `${band}rem 0 0`, margin: 'auto' }
  return { ...box, left: side, right: side, ...(position === 'top' ? { top } : { bottom: side }) }
}
