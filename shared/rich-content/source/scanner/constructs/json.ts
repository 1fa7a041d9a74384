import { isBlankKind, kindShapeFingerprint } from '../../blank-kind'
import { JsonValues } from '../../json-text/reader/json-values'
import type { IslandMeta } from '../blocks'
import { Brackets } from '../brackets'
import type { InlineDetector } from '../paragraph'
import { type Detector, island, type SourceScanner } from '../scanner'

/** The first key of a value that has a view of its own. Such a value is kept together even while it is open. */
const TELLING_START = /^\{\s*"(?:__kind|orvek_version)"/
const TELLING_REACH = 512
const FIRST_KEY = /^\{\s*"([^"]+)"/
const LEADING_KIND = /^\{\s*"__kind"\s*:\s*"([^"]*)"/

const jsonValues = ({ text }: SourceScanner) => new JsonValues(text)
const brackets = (scanner: SourceScanner) => new Brackets(scanner.text, scanner.lineStarts)

const jsonObjectAt = (scanner: SourceScanner, at: number) => scanner.table(jsonValues).objectAt(at)

/** A kind that is named, and not by blanks alone. `place` says who asks, for the report of a kind that is empty. */
function namedKind(scanner: SourceScanner, at: number, place: string): string | undefined {
  const found = jsonObjectAt(scanner, at)
  if (!found?.kind?.trim()) {
    isBlankKind(place, found?.kind, () => kindShapeFingerprint(JSON.parse(scanner.text.slice(at, found?.end))))
    return undefined
  }
  return found.kind
}

/** What the text of an object tells about itself, also while it is open. */
export function jsonMeta(scanner: SourceScanner, from: number, to: number): IslandMeta {
  const start = from + scanner.leadingSpace(from, to)
  const text = scanner.text.slice(start, to)
  const firstKey = FIRST_KEY.exec(text)?.[1]
  const found = jsonObjectAt(scanner, start)
  const isWhole = found && found.end <= to && scanner.isBlank(found.end, to)
  const kind = isWhole ? namedKind(scanner, start, 'meta') : LEADING_KIND.exec(text)?.[1]
  const isDirective = kind?.startsWith('directive_v') || firstKey === 'orvek_version'
  return {
    ...(firstKey !== undefined && { firstKey }),
    ...(kind !== undefined && { kind }),
    ...(isDirective && { directive: true }),
  }
}

/** A JSON object on lines of its own. */
export const bareJson: Detector = (scanner, { start, bodyStart, line }) => {
  const found = jsonObjectAt(scanner, bodyStart)
  const lastLine = found ? scanner.lineOf(found.end - 1) : line
  const end = scanner.contentEnd(lastLine)
  if (found && scanner.isBlank(found.end, end) && !scanner.isOpenTail(lastLine)) {
    return island('json', start, end, jsonMeta(scanner, bodyStart, end))
  }
  if (!TELLING_START.test(scanner.text.slice(bodyStart, bodyStart + TELLING_REACH))) return undefined
  const balanced = scanner.table(brackets).balancedLine(line, bodyStart)
  return balanced === -1 || scanner.isOpenTail(balanced)
    ? scanner.openIsland('json', start, jsonMeta(scanner, bodyStart, scanner.text.length))
    : undefined
}

/** How far a value may reach that stands inside a sentence. */
const INLINE_REACH = 65_536
const OPENING_REACH = 64

/** A value of a named kind inside a sentence. */
export const inlineKind: InlineDetector = (scanner, at, paragraph) => {
  const { text } = scanner
  if (paragraph.jsonBudget <= 0 || !/^\{\s*"/.test(text.slice(at, at + OPENING_REACH))) return undefined
  const limit = Math.min(paragraph.to, at + INLINE_REACH)
  const end = jsonObjectAt(scanner, at)?.end ?? scanner.table(brackets).endOf(at)
  const isClosed = end !== -1 && end <= limit
  const read = (isClosed ? end : limit) - at
  paragraph.jsonBudget -= read
  scanner.tick(read)
  return isClosed && namedKind(scanner, at, 'declared') !== undefined
    ? { island: island('kind_json', at, end, jsonMeta(scanner, at, end)) }
    : undefined
}
