/*
 * Holds the palette that table styles choose from, as Tailwind classes for each colour word. The
 * colour type, the list of colours and the check on stored words all derive from the one object,
 * so a new entry extends all three. Class names are written out in full because Tailwind finds
 * them by scanning the source, and names put together at run time would get no styles.
 */
import { knownWord } from '@quendal/design-system/attributes'

interface Tint {
  /** The lightest. */
  readonly row: string
  /**
   * A step stronger than `row`, so that a coloured cell still stands out in a row of the same
   * colour.
   */
  readonly cell: string
  /** A solid colour, to choose by. */
  readonly swatch: string
}

/** The colours that a table can have, with a light and a dark face. */
export const TABLE_STYLE_TINTS = {
  slate: {
    row: 'bg-slate-100/70 dark:bg-slate-800/40',
    cell: 'bg-slate-200/70 dark:bg-slate-700/50',
    swatch: 'bg-slate-500',
  },
  green: { row: 'bg-green-50 dark:bg-green-950/40', cell: 'bg-green-100 dark:bg-green-900/50', swatch: 'bg-green-500' },
  amber: { row: 'bg-amber-50 dark:bg-amber-950/40', cell: 'bg-amber-100 dark:bg-amber-900/50', swatch: 'bg-amber-500' },
  red: { row: 'bg-red-50 dark:bg-red-950/40', cell: 'bg-red-100 dark:bg-red-900/50', swatch: 'bg-red-500' },
  blue: { row: 'bg-blue-50 dark:bg-blue-950/40', cell: 'bg-blue-100 dark:bg-blue-900/50', swatch: 'bg-blue-500' },
  violet: {
    row: 'bg-violet-50 dark:bg-violet-950/40',
    cell: 'bg-violet-100 dark:bg-violet-900/50',
    swatch: 'bg-violet-500',
  },
  teal: { row: 'bg-teal-50 dark:bg-teal-950/40', cell: 'bg-teal-100 dark:bg-teal-900/50', swatch: 'bg-teal-500' },
  orange: {
    row: 'bg-orange-50 dark:bg-orange-950/40',
    cell: 'bg-orange-100 dark:bg-orange-900/50',
    swatch: 'bg-orange-500',
  },
  yellow: {
    row: 'bg-yellow-50 dark:bg-yellow-950/40',
    cell: 'bg-yellow-100 dark:bg-yellow-900/50',
    swatch: 'bg-yellow-500',
  },
  pink: { row: 'bg-pink-50 dark:bg-pink-950/40', cell: 'bg-pink-100 dark:bg-pink-900/50', swatch: 'bg-pink-500' },
  brown: {
    row: 'bg-[#f6f0ea] dark:bg-[#3a2a20]/40',
    cell: 'bg-[#ebe0d6] dark:bg-[#4a3626]/50',
    swatch: 'bg-[#8b6444]',
  },
  gray: {
    row: 'bg-gray-100/70 dark:bg-gray-800/40',
    cell: 'bg-gray-200/70 dark:bg-gray-700/50',
    swatch: 'bg-gray-500',
  },
} as const satisfies Record<string, Tint>

export type StyleColour = keyof typeof TABLE_STYLE_TINTS

/**
 * `Object.keys` is typed as plain strings, hence the cast. The order is that of the entries above,
 * from slate to gray.
 */
export const STYLE_COLOURS = Object.keys(TABLE_STYLE_TINTS) as readonly StyleColour[]

/**
 * Narrows an unknown stored value to a colour. Whatever isn't a string, or isn't a word of the
 * palette, gives undefined, which callers take as no colour.
 */
export const colourOf = (word: unknown): StyleColour | undefined =>
  typeof word === 'string' ? knownWord(TABLE_STYLE_TINTS, word) : undefined
