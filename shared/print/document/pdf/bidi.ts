// Puts text that runs from right to left into the order in which it stands on the page. The PDF writer places its pieces
// from left to right, and turns by itself each piece whose first letter is Arabic, Hebrew or the like.
import bidiFactory from 'bidi-js'
import { RTL_SCRIPT } from '../fonts/characters'
import type { PdfRun } from './pdf-node'
import { joinPieces, type RunPiece, textOfRuns } from './run-pieces'

const bidi = bidiFactory()

export function isRtlText(text: string): boolean {
  if (!RTL_SCRIPT.test(text)) return false
  const [paragraph] = bidi.getEmbeddingLevels(text).paragraphs
  return (paragraph?.level ?? 0) % 2 === 1
}

const LETTER = /[^\p{Script=Common}\p{Script=Inherited}\p{Script=Unknown}]/u

/** Whether the writer itself turns such a piece. */
const isTurnedByWriter = (text: string) => RTL_SCRIPT.test(LETTER.exec(text)?.[0] ?? '')

const graphemes = new Intl.Segmenter(undefined, { granularity: 'grapheme' })
const reversed = (text: string) =>
  Array.from(graphemes.segment(text), ({ segment }) => segment)
    .reverse()
    .join('')
const mirrored = (text: string) => Array.from(text, (sign) => bidi.getMirroredCharacter(sign) ?? sign).join('')

interface Atom extends RunPiece {
  readonly level: number
}

const ATOM = /\s+|[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]+|[^\s\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]+/g

/** Blanks, letters from right to left, and all else apart, and nothing that holds two directions. */
function atomsOf(runs: readonly PdfRun[], levels: Uint8Array): Atom[] {
  const atoms: Atom[] = []
  let offset = 0
  for (const run of runs) {
    for (const { 0: text, index } of run.text.matchAll(ATOM)) {
      for (let start = 0, end = 1; end <= text.length; end++) {
        const level = levels[offset + index + start] ?? 0
        if (end < text.length && levels[offset + index + end] === level) continue
        atoms.push({ run, text: text.slice(start, end), level })
        start = end
      }
    }
    offset += run.text.length
  }
  return atoms
}

/** From the highest level down to the lowest odd one, what stands at that level or above is turned around. */
function inVisualOrder(atoms: readonly Atom[]): Atom[] {
  const ordered = [...atoms]
  const highest = Math.max(0, ...atoms.map(({ level }) => level))
  for (let level = highest; level >= 1; level--) {
    for (let start = 0; start < ordered.length; start++) {
      let end = start
      while ((ordered[end]?.level ?? -1) >= level) end++
      if (end === start) continue
      ordered.splice(start, end - start, ...ordered.slice(start, end).reverse())
      start = end
    }
  }
  return ordered
}

/** The piece as the writer must get it, so that it comes to stand as it should. */
function forWriter({ run, text, level }: Atom): RunPiece {
  const seen = level % 2 === 1 ? reversed(mirrored(text)) : text
  return { run, text: isTurnedByWriter(text) ? reversed(seen) : seen }
}

function reorderLine(line: readonly PdfRun[], isRtl: boolean): PdfRun[] {
  const text = textOfRuns(line)
  if (text === '') return []
  const { levels } = bidi.getEmbeddingLevels(text, isRtl ? 'rtl' : 'ltr')
  const pieces = inVisualOrder(atomsOf(line, levels)).map(forWriter)
  // A blank at the end of a piece that the writer turns would come to stand before it.
  return joinPieces(pieces, (before, after) => !isTurnedByWriter(before.text) && !isTurnedByWriter(after.text))
}

/** Cuts runs at line feeds. */
function linesOf(runs: readonly PdfRun[]): PdfRun[][] {
  const lines: PdfRun[][] = [[]]
  for (const run of runs) {
    for (const [index, text] of run.text.split('\n').entries()) {
      if (index > 0) lines.push([])
      if (text !== '') lines.at(-1)?.push({ ...run, text })
    }
  }
  return lines
}

/** The runs of one paragraph in their order on the page, line by line. */
export const reorderBidi = (runs: readonly PdfRun[], isRtl: boolean): PdfRun[] =>
  linesOf(runs).flatMap((line, index) => [
    ...(index > 0 && runs[0] ? [{ ...runs[0], text: '\n' }] : []),
    ...reorderLine(line, isRtl),
  ])
