import { FenceReader, parseFenceOpener } from '@quendal/rich-content/code-ranges'
import { withDatedItems, withoutDatedItems } from '@quendal/rich-content/dated-lines'
import { createLineContext } from '@quendal/rich-content/line-context'
import {
  containerIndentAt,
  isPipeTableStart,
  isTableBodyLine,
  splitTableCells,
} from '@quendal/rich-content/pipe-tables'
import {
  areAlike,
  candidateFromGrid,
  candidateFromRecords,
  counted,
  type Pairs,
  type Place,
  recordsOfPairs,
  rowsAndColumns,
  type TableCandidate,
} from './candidate'
import { candidateFromDelimited, csvDelimiterOf } from './delimited'
import { candidateFromJson } from './json-rows'
import { candidateFromList, pairOf } from './lists'
import { plainCellText } from './plain-cell-text'

const LONGEST_TEXT = 2_000_000
const LONGEST_NAMING_LINE = 200

const isBlank = (line = '') => line.trim() === ''

/** The lines of a text, and what stretches of them are called. */
class Lines {
  readonly lines: readonly string[]
  readonly context = createLineContext()
  readonly #starts: number[] = []

  constructor(text: string) {
    let start = 0
    this.lines = text.split('\n').map((line) => {
      this.#starts.push(start)
      start += line.length + 1
      return line.endsWith('\r') ? line.slice(0, -1) : line
    })
  }

  at(index: number): string {
    return this.lines[index] ?? ''
  }

  /** What the lines from the first to the last one are called, and where they stand in the text. */
  place(first: number, last: number): Place {
    const above = isBlank(this.at(first - 1)) ? first - 2 : first - 1
    return {
      name: nameIn(this.at(above)),
      at: { start: this.#starts[first] ?? 0, end: (this.#starts[last] ?? 0) + this.at(last).length },
    }
  }
}

/** What a heading, a bold line or the beginning of a sentence with a colon calls the lines under it. */
function nameIn(line: string): string {
  if (line.length > LONGEST_NAMING_LINE) return ''
  const [, heading] = /^ {0,3}#{1,6} +(\S.*)$/.exec(line) ?? []
  if (heading) return plainCellText(heading.replace(/ +#+ *$/, ''))
  const text = line.trim()
  const [, bold] = /^\*\*([^*]+)\*\*:?$/.exec(text) ?? []
  const [, words] = /^((?![|*+#>`-]).{2,81}):$/.exec(text) ?? []
  return plainCellText((bold ?? words ?? '').replace(/:$/, ''))
}

interface Found {
  readonly candidate?: TableCandidate | undefined
  /** The line from which to read on. */
  readonly next: number
}

function fenceAt(text: Lines, first: number): Found | undefined {
  const opener = parseFenceOpener(text.at(first))
  if (!opener) return undefined
  const reader = new FenceReader(opener)
  let last = first + 1
  while (last < text.lines.length && !reader.feed(text.at(last))) last++
  const body = text.lines.slice(first + 1, last).join('\n')
  const place = text.place(first, Math.min(last, text.lines.length - 1))
  const read = () => {
    switch (opener.lang.toLowerCase()) {
      case 'csv':
        return candidateFromDelimited(body, csvDelimiterOf(body), true, place)
      case 'tsv':
        return candidateFromDelimited(body, '\t', true, place)
      case 'json':
      case 'orvek': {
        const candidate = candidateFromJson(body, place.name)
        return candidate && { ...candidate, at: place.at }
      }
      default:
        return undefined
    }
  }
  return { candidate: read(), next: last + 1 }
}

function tableAt(text: Lines, first: number): Found | undefined {
  const { lines, context } = text
  if (!text.at(first + 1).includes('-') || !isPipeTableStart(lines, first, context)) return undefined
  const container = containerIndentAt(lines, first, context)
  let next = first + 2
  while (next < lines.length && isTableBodyLine(text.at(next), container)) next++
  const rows = lines.slice(first + 2, next).map(splitTableCells)
  const candidate = candidateFromGrid(splitTableCells(text.at(first)), rows, text.place(first, next - 1))
  const hasRows = candidate && candidate.rows.length > 0
  return { candidate: hasRows ? { ...candidate, said: `${rowsAndColumns(candidate)} from a table` } : undefined, next }
}

const ITEM = /^(\s*)(?:[-*+•]|\d{1,3}[.)])\s+(?:\[[ xX]\]\s+)?(\S.*)$/

const itemOf = (line: string) => {
  const [, indent, words] = ITEM.exec(withoutDatedItems(line)) ?? []
  return words === undefined ? undefined : { indent: indent?.length ?? 0, words: withDatedItems(words) }
}

function listAt(text: Lines, first: number): Found | undefined {
  const base = itemOf(text.at(first))?.indent
  if (base === undefined) return undefined
  const items: { words: string[]; subItems: string[] }[] = []
  let next = first
  for (; next < text.lines.length; next++) {
    const line = text.at(next)
    const item = itemOf(line)
    const top = items.at(-1)
    if (item && item.indent <= base) items.push({ words: [item.words], subItems: [] })
    else if (item) top?.subItems.push(item.words)
    else if (isBlank(line) ? !itemOf(text.at(next + 1)) : !/^ {2}/.test(line)) break
    else if (!isBlank(line)) top?.words.push(line.trim())
  }
  const read = items.map(({ words, subItems }) => ({ text: words.join(' '), subItems }))
  return { candidate: candidateFromList(read, text.place(first, next - 1)), next }
}

function pairsAt(text: Lines, first: number): Found | undefined {
  const pairs: (readonly [string, string])[] = []
  let next = first
  for (; next < text.lines.length; next++) {
    const pair = pairOf(text.at(next))
    if (pair) pairs.push(pair)
    else if (next === first || !isBlank(text.at(next)) || !pairOf(text.at(next + 1))) break
  }
  if (pairs.length === 0) return undefined
  return { candidate: pairs.length > 1 ? candidateFromPairs(pairs, text.place(first, next - 1)) : undefined, next }
}

function candidateFromPairs(pairs: Pairs, place: Place): TableCandidate | undefined {
  const records = recordsOfPairs(pairs)
  const candidate = areAlike(records) ? candidateFromRecords(records, place, 'key and value lines') : undefined
  if (candidate) return candidate
  const rows = pairs.map(([Name, Text]) => ({ Name, Text }))
  const said = `${counted(pairs.length, 'line')}, each a name and what was said`
  return { kind: 'key_value', headers: ['Name', 'Text'], rows, splits: [], said, ...place }
}

function scanLines(text: Lines): TableCandidate[] {
  const candidates: TableCandidate[] = []
  for (let index = 0; index < text.lines.length; ) {
    const found = isBlank(text.at(index))
      ? undefined
      : (fenceAt(text, index) ?? tableAt(text, index) ?? listAt(text, index) ?? pairsAt(text, index))
    if (found?.candidate) candidates.push(found.candidate)
    index = found?.next ?? index + 1
  }
  return candidates
}

const BEGINS_AS_JSON = /^\s*(?:\{\s*["}]|\[\s*[[{"])/
/** Of Markdown. In pasted cells, a line may as well begin with "-2" or "#". */
const MARKED_LINE = /^ *(?:[|>]|#{1,6} |[*-] |\*\*|-{3})/m

/** Every stretch of a text that reads as rows, in the text's order. */
export function readTableCandidates(text: unknown): TableCandidate[] {
  if (typeof text !== 'string' || text.length > LONGEST_TEXT || isBlank(text)) return []
  const at = { start: 0, end: text.length }
  if (/^\s*(?:[{[]|```(?:json|orvek))/.test(text)) {
    const candidate = candidateFromJson(text)
    if (candidate) return [{ ...candidate, at }]
    // Its lines would else pass for rows of braces.
    if (BEGINS_AS_JSON.test(text)) return []
  }
  if (!MARKED_LINE.test(text)) {
    const place = { name: '', at }
    const candidate =
      (text.includes('\t') ? candidateFromDelimited(text, '\t', false, place) : undefined) ??
      candidateFromDelimited(text, csvDelimiterOf(text), false, place)
    if (candidate) return [candidate]
  }
  return scanLines(new Lines(text))
}
