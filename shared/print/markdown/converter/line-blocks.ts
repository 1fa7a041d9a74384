// The blocks that lines of a text make. Each reader looks at one line, and answers the block that begins there.
import { type FenceLineRole, fenceSigns, splitFencedCode } from '@quendal/rich-content/code-ranges'
import { quoteMarkersOf } from '@quendal/rich-content/code-ranges/containers'
import { indentWidth } from '@quendal/rich-content/indents'
import { createLineContext, type LineContext } from '@quendal/rich-content/line-context'
import {
  isBibliographyMarker,
  isBreakLine,
  isTocMarker,
  PAGE_BREAK_CLASS,
  PAGE_BREAK_LABEL,
} from '@quendal/rich-content/page-breaks'
import { findTableEnd, isPipeTableStart } from '@quendal/rich-content/pipe-tables'
import { parseTagAttributes } from '../answer-text/artifact-text'
import { findArtifact } from './artifact-lines'
import { type ConvertBody, renderArtifactPanel } from './artifact-panel'
import { renderCodeBlock } from './code-block'
import type { ConversionState } from './conversion-state'
import { element } from './elements'
import { readFlashcardSet, renderFlashcards } from './flashcards'
import { printFormHtml } from './form-html'
import { renderPipeTable } from './pipe-table'
import { inQuotes } from './quotes'
import type { SkinClasses } from './skins'

interface BlockLines {
  readonly lines: string[]
  readonly roles: readonly FenceLineRole[]
  readonly context: LineContext
  readonly skin: SkinClasses
  readonly state: ConversionState
  readonly convertBody: ConvertBody
}

/** A block, and the line after it. */
export interface LineBlock {
  readonly next: number
  /** Its HTML. Nothing is printed where it is missing. */
  readonly html?: string
}

type BlockReader = (source: BlockLines, index: number) => LineBlock | undefined

const withoutIndent = (text: string, most: number) =>
  text
    .split('\n')
    .map((line) => line.slice(Math.min(line.length - line.trimStart().length, most)))
    .join('\n')

/** Code between fences, also in a quote. */
const fencedCode: BlockReader = ({ lines, roles, skin, state }, index) => {
  if (roles[index] !== 'open') return undefined
  let next = index + 1
  while (roles[next] === 'body') next++
  if (roles[next] === 'close') next++
  const first = lines[index] ?? ''
  const fence = splitFencedCode(lines.slice(index, next).join('\n'))
  if (!fence) return undefined
  const quotes = quoteMarkersOf(first)
  const body = state.store.writtenOf(withoutIndent(fence.body, first.indexOf(fenceSigns(fence.opener)) - quotes.length))
  return { next, html: inQuotes(fenceHtml(fence.opener.lang, body, skin, state), quotes.count, skin) }
}

function fenceHtml(language: string, body: string, skin: SkinClasses, state: ConversionState): string {
  const { renderBlock, onNotice } = state.options
  const form = renderBlock?.({ source: 'fence', type: language.trim().toLowerCase(), body })
  if (form) return printFormHtml(form, state.math)
  const cards = readFlashcardSet(body, onNotice) ?? []
  return cards.length > 0 ? renderFlashcards(skin, cards, state) : renderCodeBlock(skin, body, language)
}

const PAGE_BREAK = element('div', PAGE_BREAK_CLASS, '', {
  role: 'separator',
  'aria-label': PAGE_BREAK_LABEL,
  'data-label': PAGE_BREAK_LABEL,
})

const pageBreak: BlockReader = ({ lines }, index) =>
  isBreakLine(lines[index] ?? '') ? { next: index + 1, html: PAGE_BREAK } : undefined

/** Places for lists that only whole documents have. */
const documentMarker: BlockReader = ({ lines }, index) => {
  const line = lines[index] ?? ''
  return isTocMarker(line) || isBibliographyMarker(line) ? { next: index + 1 } : undefined
}

const DEEPEST_ARTIFACT = 3

const artifact: BlockReader = ({ lines, roles, skin, state, convertBody }, index) => {
  const found = findArtifact(lines, roles, index)
  if (!found) return undefined
  const { store, depth } = state
  const body = found.body === undefined ? undefined : store.writtenOf(found.body)
  const attributes = parseTagAttributes(store.writtenOf(found.attributes))
  const isTooDeep = depth >= DEEPEST_ARTIFACT && body !== undefined
  const html = isTooDeep
    ? renderCodeBlock(skin, body)
    : renderArtifactPanel(skin, { attributes, body }, { ...state, depth: depth + 1 }, convertBody)
  if (found.rest.trim() === '') return { next: found.last + 1, html }
  // What follows the element on its last line is read as a line of its own.
  lines[found.last] = found.rest
  return { next: found.last, html }
}

const CODE_INDENT = 4
const INDENT = /^(?: {4}| {0,3}\t)/
const LIST_ITEM = /^(?:[-+*]|\d{1,9}[.)])\s/

/** Below an item of a list, or below other indented text, a line is indented to belong to it. */
function mayStartIndentedCode(lines: readonly string[], index: number): boolean {
  if (index === 0) return true
  let above = index - 1
  if (lines[above]?.trim() !== '') return false
  while (above >= 0 && lines[above]?.trim() === '') above--
  const line = lines[above]
  return line === undefined || (/^\S/.test(line) && !LIST_ITEM.test(line))
}

const indentedCode: BlockReader = ({ lines, skin, state }, index) => {
  const isCode = (line: string) => indentWidth(line) >= CODE_INDENT
  const line = lines[index] ?? ''
  if (line.trim() === '' || !isCode(line) || !mayStartIndentedCode(lines, index)) return undefined
  let next = index + 1
  for (let at = next; at < lines.length; at++) {
    const below = lines[at] ?? ''
    if (below.trim() === '') continue
    if (!isCode(below)) break
    next = at + 1
  }
  const code = lines.slice(index, next).map((written) => written.replace(INDENT, ''))
  return { next, html: renderCodeBlock(skin, state.store.writtenOf(code.join('\n'))) }
}

/** A quote's lines without their marks. */
interface Quote {
  readonly start: number
  readonly depth: number
  readonly lines: readonly string[]
  readonly context: LineContext
}

/** Each quote is read once for all of its lines. */
function createQuotedTables(): BlockReader {
  let quote: Quote | undefined
  const quoteAt = (lines: readonly string[], start: number, depth: number): Quote => {
    const found: string[] = []
    for (let at = start; at < lines.length; at++) {
      const line = lines[at] ?? ''
      const { count, length } = quoteMarkersOf(line)
      if (count !== depth) break
      found.push(line.slice(length))
    }
    return { start, depth, lines: found, context: createLineContext() }
  }
  return ({ lines, skin, state }, index) => {
    const depth = quoteMarkersOf(lines[index] ?? '').count
    if (depth === 0) return undefined
    if (quote?.depth !== depth || index >= quote.start + quote.lines.length) quote = quoteAt(lines, index, depth)
    const first = index - quote.start
    if (!isPipeTableStart(quote.lines, first, quote.context)) return undefined
    const end = findTableEnd(quote.lines, first, quote.context)
    const table = renderPipeTable(quote.lines.slice(first, end), skin, state.store)
    return { next: quote.start + end, html: inQuotes(table, depth, skin) }
  }
}

const pipeTable: BlockReader = ({ lines, context, skin, state }, index) => {
  if (!isPipeTableStart(lines, index, context)) return undefined
  const next = findTableEnd(lines, index, context)
  return { next, html: renderPipeTable(lines.slice(index, next), skin, state.store) }
}

/** In the order in which a line is tried. */
export const createBlockReaders = (): readonly BlockReader[] => [
  fencedCode,
  pageBreak,
  documentMarker,
  artifact,
  indentedCode,
  createQuotedTables(),
  pipeTable,
]
