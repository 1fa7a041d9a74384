// The named sizes that controls take as props. Look a name up with `ownValue`: an unknown one gives no class.
import type { WordOf } from './attributes'

/**
 * Classes are written out whole because Tailwind finds them by scanning source text; one assembled
 * from a prefix and a size would get no CSS.
 */
export const WIDTH_EXTENTS = {
  xs: 'w-10',
  sm: 'w-12',
  md: 'w-14',
  lg: 'w-16',
  xl: 'w-20',
  '2xl': 'w-24',
  '3xl': 'w-28',
  '4xl': 'w-32',
  '5xl': 'w-40',
  '6xl': 'w-48',
  '7xl': 'w-56',
  '8xl': 'w-64',
  '9xl': 'w-72',
  '10xl': 'w-80',
} as const

export const MIN_WIDTH_EXTENTS = {
  xs: 'min-w-10',
  sm: 'min-w-12',
  md: 'min-w-14',
  lg: 'min-w-16',
  xl: 'min-w-20',
  '2xl': 'min-w-24',
  '3xl': 'min-w-28',
  '4xl': 'min-w-32',
  '5xl': 'min-w-40',
  '6xl': 'min-w-48',
  '7xl': 'min-w-56',
  '8xl': 'min-w-64',
  '9xl': 'min-w-72',
  '10xl': 'min-w-80',
} as const

/**
 * These names follow Tailwind's container scale, so `sm` is far wider here than the `w-12` it
 * means in `WIDTH_EXTENTS`.
 */
export const MAX_WIDTH_EXTENTS = {
  '3xs': 'max-w-3xs',
  xs: 'max-w-xs',
  sm: 'max-w-sm',
  md: 'max-w-md',
  lg: 'max-w-lg',
  xl: 'max-w-xl',
  '2xl': 'max-w-2xl',
  full: 'max-w-full',
} as const

/**
 * `fluid` takes the smaller bound: in a viewport 500px high, 60dvh is 300px, which wins over
 * 24rem, or 384px at a 16px root.
 */
export const MAX_HEIGHT_EXTENTS = {
  xs: 'max-h-40',
  sm: 'max-h-60',
  md: 'max-h-72',
  lg: 'max-h-80',
  xl: 'max-h-96',
  fluid: 'max-h-[min(24rem,60dvh)]',
} as const

export type WidthExtent = WordOf<typeof WIDTH_EXTENTS>
export type MinWidthExtent = WordOf<typeof MIN_WIDTH_EXTENTS>
export type MaxWidthExtent = WordOf<typeof MAX_WIDTH_EXTENTS>
export type MaxHeightExtent = WordOf<typeof MAX_HEIGHT_EXTENTS>
