import { isRailGlyph } from './tree-lines'

/** A piece of what stands before a label. */
export interface PrefixRun {
  text: string
  /** The number of the rail that it belongs to, which decides its colour; nothing for a piece without colour. */
  readonly rank?: number
}

const HORIZONTALS = new Set('─━═-')

/** Splits the connectors and rails before a label into pieces, one for each rail. */
export function prefixRuns(prefix: string, rankOf: (column: number) => number): PrefixRun[] {
  const runs: PrefixRun[] = []
  for (const [column, character] of prefix.split('').entries()) {
    const last = runs.at(-1)
    if (isRailGlyph(character)) runs.push({ text: character, rank: rankOf(column) })
    else if (last && (last.rank === undefined || HORIZONTALS.has(character))) last.text += character
    else runs.push({ text: character })
  }
  return runs
}

const CONTINUED = new Map([
  ...[...'│├'].map((glyph) => [glyph, '│'] as const),
  ...[...'┃┣'].map((glyph) => [glyph, '┃'] as const),
  ...[...'║╠╟'].map((glyph) => [glyph, '║'] as const),
  ...[...'|+'].map((glyph) => [glyph, '|'] as const),
])

/** The rails that lead on to the line below. */
export const continuedRails = (prefix: string): string =>
  prefix
    .split('')
    .map((character) => CONTINUED.get(character) ?? ' ')
    .join('')
