/*
 * Finds a feature area by its id and decodes its drawings from compact generated rows. Those rows
 * are found by place: an area's position among the keys of the feature table is its index in both
 * the glyph and the line rows, so all three must keep the same order. A line drawing builds on the
 * decoded glyph of the same area.
 */
import { ownValue } from '@quendal/kit/own-value'
import { adminDrawing } from '../admin-drawings'
import type { AppIconGlyph, GlyphDrawing, Placing } from '../drawing'
import type { FeatureRow } from '../families'
import { FEATURE_TABLE } from '../feature-table.generated'
import { GLYPH_ROWS, LINE_ROWS } from './rows.generated'
import { DARK_INK_FLAG, RING_FLAG, type StoredDrawing, type StoredGlyph, type StoredLine } from './stored-rows'

interface FeatureLineDrawing {
  readonly glyph: AppIconGlyph
  readonly placing?: Placing
}

export interface Naming {
  /** The accessible name; the area's label without one. */
  readonly label?: string
  /** Hides the mark from assistive technology. */
  readonly decorative?: boolean
}

export function featureRow(id: string): FeatureRow | undefined {
  return ownValue(FEATURE_TABLE, id)
}

export function featureLabel(id: string): string | undefined {
  return featureRow(id)?.[0]
}

/** Whether an admin tile can be drawn for the key. */
export function isAdminIconKey(key: string): boolean {
  return featureRow(key) !== undefined || adminDrawing(key) !== undefined
}

/**
 * Only a missing label falls back to the area's own; an empty one is kept.
 */
export function markName({ label, decorative }: Naming, ownLabel: string): string | undefined {
  return decorative ? undefined : (label ?? ownLabel)
}

/** Decodes an area's row when it is first asked for. */
function decodedOnce<Row, Decoded>(rows: readonly Row[], decode: (row: Row, id: string) => Decoded | undefined) {
  // Asking with `has` lets an answer of undefined be remembered too.
  const answers = new Map<string, Decoded | undefined>()
  return (id: string): Decoded | undefined => {
    if (!answers.has(id)) {
      // An unknown id has the index -1, which finds no row, so the answer is undefined and nothing
      // is decoded.
      const row = rows[Object.keys(FEATURE_TABLE).indexOf(id)]
      answers.set(id, row && decode(row, id))
    }
    return answers.get(id)
  }
}

const drawingOf = ([s, n, f]: StoredDrawing): GlyphDrawing => (f ? { s, n, f } : { s, n })

/**
 * Missing parts become undefined, and so does an empty list of main dots. The small drawing's dots
 * are passed on as they are, because leaving them out means using the main ones.
 */
function glyphOf([s, n, f, tile, flags, small, tileSmall, bold]: StoredGlyph): AppIconGlyph {
  return {
    s,
    n,
    f: f.length > 0 ? f : undefined,
    tile,
    ring: (flags & RING_FLAG) !== 0,
    darkInk: (flags & DARK_INK_FLAG) !== 0,
    small: small ? { s: small[0], n: small[1] ?? undefined, f: small[2] } : undefined,
    tileSmall: tileSmall ?? undefined,
    bold: bold && drawingOf(bold),
  }
}

export const featureDrawing = decodedOnce(GLYPH_ROWS, glyphOf)

/**
 * A placing begins with a number, a stored line drawing with its path text.
 */
const isPlacing = (row: StoredLine): row is Placing => typeof row[0] === 'number'

export const featureLineDrawing = decodedOnce(LINE_ROWS, (row, id): FeatureLineDrawing | undefined => {
  const glyph = featureDrawing(id)
  if (!glyph) return undefined
  // A placing reuses the area's glyph, moved and scaled. Otherwise the row is a drawing of its
  // own, put on a copy so that the remembered glyph stays unchanged.
  return isPlacing(row) ? { glyph, placing: row } : { glyph: { ...glyph, line: drawingOf(row) } }
})
