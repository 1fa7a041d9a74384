/*
 * Turns the ways of writing page margins into four lengths in points. Both parsers take the
 * margins that hold so far and fill in from them what the value leaves open, and both give nothing
 * when no length is readable in a text, so that the caller can keep its own.
 */
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { Margins } from './document-settings'
import { numberIn, parseLength } from './setting-values'

export const SIDES = ['top', 'right', 'bottom', 'left'] as const

type Side = (typeof SIDES)[number]

const allSides = (lengthOf: (side: Side) => number): Margins => ({
  top: lengthOf('top'),
  right: lengthOf('right'),
  bottom: lengthOf('bottom'),
  left: lengthOf('left'),
})

export const DEFAULT_MARGINS = allSides(() => 72)

const isAtSide = (side: Side) => side === 'left' || side === 'right'

/** Nothing when the value can't be read. */
export function parseMargins(value: unknown, before: Margins): Margins | undefined {
  if (isPlainRecord(value)) {
    // The nearest name wins: the side itself, then `x` or `y`, then this common length, then
    // `before`. `{all: 1cm, x: 12px, top: 36pt}` gives top 36, left and right 9, bottom 28.35.
    const common = parseLength(value.all) ?? parseLength(value.margin)
    return allSides(
      (side) => parseLength(value[side]) ?? parseLength(value[isAtSide(side) ? 'x' : 'y']) ?? common ?? before[side],
    )
  }
  const written = numberIn(value) ?? value
  if (typeof written !== 'number' && typeof written !== 'string') return undefined
  const parts = typeof written === 'number' ? [written] : written.split(/[\s,]+/).slice(0, 4)
  // Left out sides follow the CSS order, so `1in 2cm` gives 72 for top and bottom and 56.69 for
  // right and left.
  const [top, right = top, bottom = top, left = right] = parts.map(parseLength).filter((length) => length !== undefined)
  if (top === undefined || right === undefined || bottom === undefined || left === undefined) return undefined
  return { top, right, bottom, left }
}

const GEOMETRY: Readonly<Record<string, readonly Side[]>> = {
  margin: SIDES,
  top: ['top'],
  tmargin: ['top'],
  bottom: ['bottom'],
  bmargin: ['bottom'],
  left: ['left'],
  lmargin: ['left'],
  inner: ['left'],
  right: ['right'],
  rmargin: ['right'],
  outer: ['right'],
  hmargin: ['left', 'right'],
  vmargin: ['top', 'bottom'],
}

/** Margins as TeX writes them: `margin=2cm, left=3cm`. Nothing when none is readable. */
export function parseGeometry(value: unknown, before: Margins): Margins | undefined {
  const entries = Array.isArray(value) ? value : typeof value === 'string' ? value.split(',') : []
  const lengths = entries.flatMap((entry) => {
    const [name = '', length] = String(entry).toLowerCase().split('=')
    const points = parseLength(length)
    return points === undefined ? [] : [{ name: name.trim(), points }]
  })
  if (lengths.length === 0) return undefined
  return lengths.reduce((margins, { name, points }) => {
    // The name comes from the document, so a word like `constructor` must not reach what objects
    // inherit. Later entries overwrite earlier ones: `margin=2cm, left=3cm` ends with only the
    // left side at 3cm.
    const sides = Object.hasOwn(GEOMETRY, name) ? GEOMETRY[name] : []
    return allSides((side) => (sides?.includes(side) ? points : margins[side]))
  }, before)
}
