/*
 * Finds fenced code, both plain and behind quote marks. The plain detectors parse the opener and
 * leave the rest to `fenceIsland`, which looks up the closing line and reads the body for the
 * meta. Quoted fences are taken only as JSON and use a table of their own, built from lines
 * without their quote marks. On either path, a fence that nothing closes becomes an open island.
 */
import { type FenceOpener, parseFenceOpener } from '../../code-ranges'
import { FenceCloses } from '../../code-ranges/fence-closes'
import { SPECIAL_FENCES } from '../../special-fences'
import type { IslandMeta } from '../blocks'
import { Chains } from '../chains'
import { type Detector, type Island, island, type Place, type SourceScanner } from '../scanner'
import { jsonMeta } from './json'

const ALIASES = new Map([
  ['mmd', 'mermaid'],
  ['jsx', 'react'],
  ['tsx', 'react'],
])

function closes(scanner: SourceScanner): FenceCloses {
  scanner.tick(scanner.text.length)
  return new FenceCloses(scanner.fenceLines())
}

function fenceIsland(scanner: SourceScanner, { start, line, lineEnd }: Place, opener: FenceOpener): Island {
  const close = scanner.table(closes).closeOf(line, opener)
  const language = opener.lang.toLowerCase()
  // `TSX` becomes `tsx` and then `react`, while `lang` in the meta stays as the opener has it.
  const special = ALIASES.get(language) ?? language
  const bodyStart = scanner.lineStart(line + 1)
  const bodyEnd = close.closed ? scanner.lineStart(close.line) : scanner.text.length
  // When the closing line comes right below the opener, both offsets are equal and there is
  // nothing to read. Only the exact spelling `json` counts here, unlike in quotes.
  const holdsJson = opener.char === '`' && opener.lang === 'json' && bodyStart < bodyEnd
  const firstSolid = bodyStart + scanner.leadingSpace(bodyStart, bodyEnd)
  const meta: IslandMeta = {
    fence: opener.char,
    ticks: opener.ticks,
    lang: opener.lang,
    ...(SPECIAL_FENCES.has(special) && { special }),
    ...(holdsJson && scanner.text[firstSolid] === '{' && jsonMeta(scanner, bodyStart, bodyEnd)),
  }
  scanner.tick(lineEnd - start)
  return close.closed
    ? island('fence', start, scanner.contentEnd(close.line), meta)
    : scanner.openIsland('fence', start, meta)
}

const fenceOf =
  (char: FenceOpener['char']): Detector =>
  (scanner, place) => {
    if (!place.body.startsWith(char)) return undefined
    const opener = parseFenceOpener(scanner.text.slice(place.start, place.lineEnd))
    return opener?.char === char ? fenceIsland(scanner, place, opener) : undefined
  }

export const backtickFence: Detector = fenceOf('`')
export const tildeFence: Detector = fenceOf('~')

/**
 * Takes marks of any depth at once, so `> > a` and `>a` both leave `a`.
 */
const QUOTE_PREFIX = /^ {0,3}>(?: ?>)* ?/
const JSON_LANGUAGES = new Set(['', 'json', 'jsonc', 'json5'])
/** How far above a quoted fence others are looked for that might hold it. */
const GUARDED_LINES = 400

function quotedFences(scanner: SourceScanner) {
  const { lineCount } = scanner
  const lines = scanner.fenceLines()
  const closes = new FenceCloses({ ...lines, line: (index) => lines.line(index)?.replace(QUOTE_PREFIX, '') ?? null })
  /** Where the quoted lines begin that stand right above each line. */
  const starts = new Int32Array(lineCount + 1)
  /** The next line outside of fences, if each line is outside too. Fences of JSON don't count. */
  const next = new Int32Array(lineCount)
  for (let line = 0; line < lineCount; line++) {
    const opener = quotedOpener(scanner.lineText(line))
    // For the lines `a`, `> x`, `> y`, the entries 1 to 3 are all 1: an unquoted line moves the
    // start below itself, and a quoted one passes it on.
    starts[line + 1] = opener === undefined ? line + 1 : (starts[line] ?? 0)
    const close = opener?.char === '`' && !isJson(opener) ? closes.closeOf(line, opener) : { line, closed: true }
    next[line] = close.closed ? close.line + 1 : lineCount
  }
  scanner.tick(scanner.text.length)
  return { closes, starts, outside: new Chains(next) }
}

/** Nothing for a line outside of any quote, null for one that opens no fence. */
function quotedOpener(line: string): FenceOpener | null | undefined {
  const prefix = QUOTE_PREFIX.exec(line)?.[0]
  return prefix === undefined ? undefined : parseFenceOpener(line.slice(prefix.length))
}

/**
 * A fence without a language counts as JSON, one of tildes never does.
 */
const isJson = ({ char, lang }: FenceOpener) => char === '`' && JSON_LANGUAGES.has(lang.toLowerCase())

/** JSON that a model wrote into a quote, unless a quoted fence in another language holds it. */
export const quotedJsonFence: Detector = (scanner, { start, line, lineEnd }) => {
  const opener = quotedOpener(scanner.text.slice(start, lineEnd))
  if (!opener || !isJson(opener)) return undefined

  const fences = scanner.table(quotedFences)
  const first = Math.max(fences.starts[line] ?? 0, line - GUARDED_LINES)
  if (fences.outside.find(first, (below) => below >= line) !== line) return undefined

  const meta: IslandMeta = { fence: '`', ticks: opener.ticks, lang: opener.lang }
  const close = fences.closes.closeOf(line, opener)
  return close.closed
    ? island('fence', start, scanner.contentEnd(close.line), meta)
    : scanner.openIsland('fence', start, meta)
}
