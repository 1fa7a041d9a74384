import { ownValue } from '@quendal/kit/own-value'
import type { MarkSize } from '../drawing'

export const FEATURE_ICON_SIZES = { xs: 16, sm: 20, md: 24, lg: 32, xl: 40, '2xl': 48 } as const

const isPixels = (size: number) => Number.isFinite(size) && size > 0

/** The pixels of a size name, or the named size nearest to a number. Nothing for a CSS length. */
export function featureIconPx(size: MarkSize | undefined): number | undefined {
  if (typeof size === 'string') return ownValue(FEATURE_ICON_SIZES, size)
  if (size === undefined || !isPixels(size)) return undefined
  if (size > FEATURE_ICON_SIZES['2xl']) return Math.round(size)
  return Object.values(FEATURE_ICON_SIZES).reduce((best, px) =>
    Math.abs(px - size) <= Math.abs(best - size) ? px : best,
  )
}

/** Line icons stand beside text and other line icons, so they take any size as it is. */
export function lineIconSize(size: MarkSize | undefined): MarkSize {
  if (typeof size === 'string') return ownValue(FEATURE_ICON_SIZES, size) ?? size
  return size !== undefined && isPixels(size) ? size : FEATURE_ICON_SIZES.xs
}
