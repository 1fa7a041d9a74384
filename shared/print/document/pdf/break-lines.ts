// Breaks lines with hyphens, which the PDF writer can't.
import { THAI } from '../fonts/characters'
import type { FontFaces } from '../fonts/font-faces'
import type { SplitWord } from '../fonts/hyphenation'
import { CODE_FONT } from '../fonts/pdf-writer'
import type { PdfRun } from './pdf-node'
import { joinPieces, type RunPiece } from './run-pieces'

export interface LineSetter {
  readonly split: SplitWord
  readonly measure: FontFaces['measure']
}

type Token =
  | { readonly kind: 'break' | 'space'; readonly piece: RunPiece }
  /** Of several pieces when its look changes inside. */
  | { readonly kind: 'word'; readonly pieces: RunPiece[] }

/** Blanks at which no line may be broken belong to their word. */
const TOKEN = /\n|[^\S\n\u00a0\u2007\u202f]+|[\S\u00a0\u2007\u202f]+/g
const BLANK = /^[^\S\u00a0\u2007\u202f]/

/** No line begins with a closing bracket, nor with a sign that belongs to the word before it. */
const BETWEEN_WORDS = /(?<=[\p{L}\p{M}])(?=(?![ๆฯ])\p{L})/u
let thaiWords: Intl.Segmenter | undefined

/** The parts between which a line may end. Thai has no blanks between its words. */
function partsOf(text: string): readonly string[] {
  if (!THAI.test(text)) return [text]
  thaiWords ??= new Intl.Segmenter('th', { granularity: 'word' })
  const parts: string[] = []
  for (const { segment } of thaiWords.segment(text)) {
    const last = parts.at(-1)
    if (last === undefined || BETWEEN_WORDS.test(last.slice(-1) + segment.charAt(0))) parts.push(segment)
    else parts[parts.length - 1] = last + segment
  }
  return parts
}

function tokensOf(runs: readonly PdfRun[]): Token[] {
  const tokens: Token[] = []
  for (const run of runs) {
    for (const [text] of run.text.matchAll(TOKEN)) {
      for (const [place, part] of partsOf(text).entries()) {
        const piece = { run, text: part }
        const last = tokens.at(-1)
        if (BLANK.test(part)) tokens.push({ kind: part === '\n' ? 'break' : 'space', piece })
        else if (place === 0 && last?.kind === 'word') last.pieces.push(piece)
        else tokens.push({ kind: 'word', pieces: [piece] })
      }
    }
  }
  return tokens
}

const mayBeHyphenated = ({ font, link, linkToDestination, sup }: PdfRun) =>
  font !== CODE_FONT && link === undefined && linkToDestination === undefined && !sup

const CORE = /^(\P{L}*)(.*?)(\P{L}*)$/su
const LONG_ENOUGH = /\p{L}{6}/u
const LETTERS = /^\p{L}+$/u

/** All ways to cut the word in two, the longest head first. */
function cutsOf(word: string, split: SplitWord): [head: string, rest: string][] {
  if (!LONG_ENOUGH.test(word)) return []
  const [, before = '', core = '', after = ''] = CORE.exec(word) ?? []
  const parts = LETTERS.test(core) ? split(core) : [core]
  return parts
    .slice(1)
    .map((_, index): [string, string] => [
      `${before}${parts.slice(0, index + 1).join('')}-`,
      parts.slice(index + 1).join('') + after,
    ])
    .reverse()
}

/** A word that can't be broken must not be tried for ever. */
const MOST_TRIES = 50

/** The runs with line feeds where the lines end. */
export function breakLines(runs: readonly PdfRun[], width: number, { measure, split }: LineSetter): PdfRun[] {
  const limit = width * 0.985 - 1
  const written: RunPiece[] = []
  let line = 0
  let space: RunPiece | undefined
  const widthOf = (pieces: readonly RunPiece[]) => pieces.reduce((sum, { run, text }) => sum + measure(text, run), 0)
  const startLine = () => {
    line = 0
    space = undefined
  }
  const place = (pieces: readonly RunPiece[]) => {
    const all = space ? [space, ...pieces] : pieces
    line += widthOf(all)
    written.push(...all)
    space = undefined
  }

  /** Places what fits on the line, and answers what is left of the word. */
  function placePart(pieces: readonly RunPiece[]): readonly RunPiece[] {
    const wide = widthOf(pieces)
    const room = limit - line - (space ? widthOf([space]) : 0)
    const isFirst = line === 0
    const [only, ...others] = pieces
    const isWhole = wide <= room || (isFirst && (others.length > 0 || wide <= width))
    const cuts = !isWhole && only && others.length === 0 && mayBeHyphenated(only.run) ? cutsOf(only.text, split) : []
    const cut = cuts.find(([head]) => only && measure(head, only.run) <= room)
    if (isWhole || !only || (isFirst && !cut)) {
      place(pieces)
      return []
    }
    if (cut) place([{ run: only.run, text: `${cut[0]}\n` }])
    else written.push({ run: only.run, text: '\n' })
    startLine()
    return cut ? [{ run: only.run, text: cut[1] }] : pieces
  }

  function placeWord(word: readonly RunPiece[]): void {
    let left = word
    for (let tries = 0; tries < MOST_TRIES && left.length > 0; tries++) left = placePart(left)
    if (left.length > 0) place(left)
  }

  for (const token of tokensOf(runs)) {
    if (token.kind === 'word') placeWord(token.pieces)
    else if (token.kind === 'space') space = line > 0 ? token.piece : undefined
    else {
      written.push(token.piece)
      startLine()
    }
  }
  return joinPieces(written)
}
