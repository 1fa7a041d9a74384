// The skeleton's vocabularies. Look a name up with `ownValue`: an unknown one is the default.
import { MAX_WIDTH_EXTENTS, WIDTH_EXTENTS } from '@quendal/design-system/extents'

/**
 * Class names are written out whole because Tailwind finds them by scanning the source; one pieced
 * together at run time would get no style.
 */
export const SKELETON_HEIGHTS = {
  rule: 'h-px',
  hairline: 'h-1.5',
  tick: 'h-2.5',
  caption: 'h-3',
  line: 'h-3.5',
  glyph: 'h-4',
  chip: 'h-5',
  title: 'h-6',
  control: 'h-7',
  '2xs': 'h-8',
  row: 'h-9',
  xs: 'h-10',
  touch: 'h-11',
  sm: 'h-12',
  md: 'h-14',
  lg: 'h-16',
  xl: 'h-20',
  '2xl': 'h-24',
  '3xl': 'h-28',
  '4xl': 'h-32',
  '5xl': 'h-40',
  '6xl': 'h-48',
  '7xl': 'h-56',
  '8xl': 'h-64',
  '9xl': 'h-72',
  '10xl': 'h-80',
  '11xl': 'h-96',
  fill: 'h-full',
  pane: 'h-[60dvh]',
} as const

/**
 * Widths that don't depend on the parent. `Skeleton` caps exactly these at the parent's width when
 * there is a shape, so fractions belong in the next table.
 */
export const SKELETON_FIXED_WIDTHS = {
  ...WIDTH_EXTENTS,
  rule: 'w-px',
  hairline: 'w-1.5',
  tick: 'w-2.5',
  caption: 'w-3',
  line: 'w-3.5',
  glyph: 'w-4',
  chip: 'w-5',
  title: 'w-6',
  control: 'w-7',
  '2xs': 'w-8',
  row: 'w-9',
  touch: 'w-11',
  '11xl': 'w-96',
} as const

export const SKELETON_WIDTHS = {
  ...SKELETON_FIXED_WIDTHS,
  full: 'w-full',
  '11/12': 'w-11/12',
  '5/6': 'w-5/6',
  '4/5': 'w-4/5',
  '3/4': 'w-3/4',
  '2/3': 'w-2/3',
  '3/5': 'w-3/5',
  '1/2': 'w-1/2',
  '2/5': 'w-2/5',
  '1/3': 'w-1/3',
  '1/4': 'w-1/4',
  '1/5': 'w-1/5',
} as const

/**
 * The two entries after the spread win over shared ones of the same name.
 */
export const SKELETON_MAX_WIDTHS = { ...MAX_WIDTH_EXTENTS, row: 'max-w-full', '3xl': 'max-w-3xl' } as const

/**
 * The small steps are one off from Tailwind's own names: "sm" is rounded-xs and "base" is
 * rounded-sm. From "md" on they agree.
 */
export const SKELETON_RADII = {
  none: 'rounded-none',
  sm: 'rounded-xs',
  base: 'rounded-sm',
  md: 'rounded-md',
  lg: 'rounded-lg',
  xl: 'rounded-xl',
  '2xl': 'rounded-2xl',
  '3xl': 'rounded-3xl',
  full: 'rounded-full',
} as const

/**
 * Block and circle have no height of their own, so `Skeleton` adds one. Glyph and tile are
 * complete squares.
 */
export const SKELETON_SHAPES = {
  line: 'h-3.5 rounded-sm',
  caption: 'h-3 rounded-sm',
  title: 'h-6 rounded-md',
  control: 'h-7 rounded-full',
  chip: 'h-5 rounded-md',
  row: 'h-9 rounded-md',
  block: 'rounded-lg',
  circle: 'aspect-square w-fit shrink-0 rounded-full',
  glyph: 'size-4 shrink-0 rounded-sm',
  tile: 'size-7 shrink-0 rounded-md',
} as const
