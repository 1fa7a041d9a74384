// Each class is written out, since Tailwind makes only the classes that it finds in the sources.
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'
import type { IconProps } from '../icon-component'

/** A size is counted in quarters of a rem. */
export const ICON_SIZE_CLASSES: Readonly<Record<number, string>> = {
  2: 'h-2 w-2',
  3: 'h-3 w-3',
  3.5: 'h-3.5 w-3.5',
  4: 'h-4 w-4',
  5: 'h-5 w-5',
  6: 'h-6 w-6',
  7: 'h-7 w-7',
  8: 'h-8 w-8',
  10: 'h-10 w-10',
  12: 'h-12 w-12',
  16: 'h-16 w-16',
}

const PALETTE_TEXT_CLASSES = {
  gray: 'text-gray-600 dark:text-gray-400',
  rose: 'text-rose-600 dark:text-rose-400',
  blue: 'text-blue-600 dark:text-blue-400',
  amber: 'text-amber-600 dark:text-amber-400',
  cyan: 'text-cyan-600 dark:text-cyan-400',
  emerald: 'text-emerald-600 dark:text-emerald-400',
  fuchsia: 'text-fuchsia-600 dark:text-fuchsia-400',
  green: 'text-green-600 dark:text-green-400',
  indigo: 'text-indigo-600 dark:text-indigo-400',
  lime: 'text-lime-600 dark:text-lime-400',
  neutral: 'text-neutral-600 dark:text-neutral-400',
  orange: 'text-orange-600 dark:text-orange-400',
  pink: 'text-pink-600 dark:text-pink-400',
  purple: 'text-purple-600 dark:text-purple-400',
  red: 'text-red-600 dark:text-red-400',
  sky: 'text-sky-600 dark:text-sky-400',
  slate: 'text-slate-600 dark:text-slate-400',
  stone: 'text-stone-600 dark:text-stone-400',
  teal: 'text-teal-600 dark:text-teal-400',
  violet: 'text-violet-600 dark:text-violet-400',
  yellow: 'text-yellow-600 dark:text-yellow-400',
  zinc: 'text-zinc-600 dark:text-zinc-400',
}

export function iconSizeLook(size: number): { className?: string; style?: CSSProperties } {
  const className = ownValue(ICON_SIZE_CLASSES, String(size))
  return className ? { className } : { style: { width: `${size / 4}rem`, height: `${size / 4}rem` } }
}

function isLiteralColour(colour: string): boolean {
  // A bare word is a name, also one that CSS knows: "white" or "black" would vanish in one of the themes.
  if (/^[a-z]*$/i.test(colour)) return colour.toLowerCase() === 'currentcolor'
  if (typeof CSS !== 'undefined') return CSS.supports('color', colour)
  return /^(#[\da-f]{3,8}$|(rgba?|hsla?|hwb|(ok)?l(ab|ch)|color|var)\()/i.test(colour)
}

/** The text class of a palette name, gray for an unknown one, and none for a literal colour such as `#0a7`. */
export function paletteTextClass(colour: string | null | undefined): string {
  const name = typeof colour === 'string' ? colour : ''
  return ownValue(PALETTE_TEXT_CLASSES, name.toLowerCase()) ?? (isLiteralColour(name) ? '' : PALETTE_TEXT_CLASSES.gray)
}

/** The class and style of an icon of this size and colour. Without a colour it takes that of the text. */
export function iconLook(size: number, colour: string | null | undefined, className?: string): IconProps {
  const sized = iconSizeLook(size)
  const colourClass = colour ? paletteTextClass(colour) : ''
  return {
    className: [sized.className, colourClass, className].filter(Boolean).join(' '),
    style: colour && !colourClass ? { ...sized.style, color: colour } : sized.style,
  }
}
