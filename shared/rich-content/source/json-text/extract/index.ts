// Finds JSON in free text, such as an answer that is still arriving or that breaks the syntax a little.
import { parseJson } from '@quendal/kit/parse-json'
import { findBareBlocks } from './bare-blocks'
import { type CodeFence, scanCodeFences } from './fences'
import { type ParseOutcome, parseJsonOrRepair } from './repair'
import { LONGEST_REPAIR, repairedForms } from './repaired-forms'
import { parseStreamingJson } from './unfinished'

export { type BareBlock, BareBlocks } from './bare-blocks'
export { type CodeFence, scanCodeFences } from './fences'
export { type ParseOutcome, parseJsonOrRepair } from './repair'
export { parseStreamingJson, staysUnreadable } from './unfinished'

export interface JsonExtraction {
  readonly value: unknown
  /**
   * Null counts as a primitive, too.
   */
  readonly type: 'object' | 'array' | 'primitive'
  readonly source: 'fenced' | 'bare-block' | 'whole-string'
  readonly startIndex: number
  /** The place after its last character. */
  readonly endIndex: number
  /** False when the text stopped first. */
  readonly isComplete: boolean
  /**
   * True for each unfinished part that was read, since closing it already changes the text.
   */
  readonly repairApplied: boolean
  readonly warnings: readonly string[]
}

export interface ExtractOptions {
  /** The text may still grow: what is unfinished is closed and read. */
  readonly isStreaming?: boolean
  /** Also looks beside fences, and at the text as a whole. */
  readonly allowFuzzy?: boolean
  /**
   * Counts fenced and bare results together.
   */
  readonly maxResults?: number
  readonly repairEnabled?: boolean
}

export const DEFAULT_EXTRACT_OPTIONS = {
  isStreaming: false,
  allowFuzzy: false,
  maxResults: Number.POSITIVE_INFINITY,
  repairEnabled: true,
} as const satisfies Required<ExtractOptions>

function typeOf(value: unknown): JsonExtraction['type'] {
  if (Array.isArray(value)) return 'array'
  return typeof value === 'object' && value !== null ? 'object' : 'primitive'
}

type Found = Pick<JsonExtraction, 'source' | 'startIndex' | 'endIndex' | 'isComplete'>

const extraction = ({ value, repaired }: ParseOutcome, found: Found, warning?: string): JsonExtraction => ({
  value,
  type: typeOf(value),
  ...found,
  repairApplied: repaired,
  warnings: warning ? [warning] : [],
})

/**
 * For an unfinished block the warning about closing takes the place of the one about repairs;
 * there is never more than one.
 */
export function fencedJsonExtraction(
  { fenceStart, fenceEnd }: Pick<CodeFence, 'fenceStart' | 'fenceEnd'>,
  outcome: ParseOutcome,
  isComplete: boolean,
): JsonExtraction {
  const repairs = outcome.repaired ? 'Repair applied (trailing comma or Python syntax)' : undefined
  return extraction(
    outcome,
    { source: 'fenced', startIndex: fenceStart, endIndex: fenceEnd, isComplete },
    isComplete ? repairs : 'Incomplete fenced block — auto-closed for streaming preview',
  )
}

export function bareJsonExtraction(
  startIndex: number,
  endIndex: number,
  outcome: ParseOutcome,
  isComplete: boolean,
): JsonExtraction {
  const repairs = outcome.repaired ? 'Repair applied to bare JSON block' : 'JSON found without code fence markers'
  return extraction(
    outcome,
    { source: 'bare-block', startIndex, endIndex, isComplete },
    isComplete ? repairs : 'Incomplete bare JSON — auto-closed for streaming preview',
  )
}

/**
 * Tries the sources in order: the text as one broken document, then fences, then bare blocks, then
 * the entire input. A text that isn't a string, or is empty, gives an empty list.
 */
export function extractJsonBlocks(text: unknown, options: ExtractOptions = {}): JsonExtraction[] {
  if (typeof text !== 'string' || text === '') return []
  const {
    isStreaming = DEFAULT_EXTRACT_OPTIONS.isStreaming,
    allowFuzzy = DEFAULT_EXTRACT_OPTIONS.allowFuzzy,
    maxResults = DEFAULT_EXTRACT_OPTIONS.maxResults,
    repairEnabled = DEFAULT_EXTRACT_OPTIONS.repairEnabled,
  } = options
  // A text that is still arriving is not taken for a broken document, as it may merely be
  // unfinished.
  const document = !isStreaming && repairEnabled ? documentIn(text) : undefined
  const outcome = document && parseJsonOrRepair(document, true)
  // Only a document that the milder mending can't read gets here. A success ends the search, so
  // that its fragments aren't reported as well.
  const whole = document && !outcome ? repairWholeDocument(text, document) : undefined
  if (whole) return [whole]

  const results: JsonExtraction[] = []
  // The outcome is an object even when the value is null, false or 0, so callers can test it for
  // truth. An unfinished part is skipped unless the text is streaming.
  const read = (part: string, isComplete: boolean): ParseOutcome | undefined => {
    // Most documents are the one block that is found in them.
    if (outcome && part === document) return outcome
    if (isComplete) return parseJsonOrRepair(part, repairEnabled)
    return isStreaming ? parseStreamingJson(part, repairEnabled) : undefined
  }

  const fences = scanCodeFences(text)
  for (const fence of fences) {
    if (results.length >= maxResults) break
    const content = fence.content.trim()
    // A fence without a language may hold JSON, but one marked "python" is passed over even if its
    // content would parse.
    if ((fence.language !== 'json' && fence.language !== '') || content === '') continue
    const outcome = read(content, fence.isComplete)
    if (outcome) results.push(fencedJsonExtraction(fence, outcome, fence.isComplete))
  }

  // Without the fuzzy option, bare blocks are a fallback for when no fence could be read. The
  // fences are handed over so that brackets inside them don't begin a block.
  if (allowFuzzy || results.length === 0) {
    for (const { start, end } of findBareBlocks(text, fences)) {
      if (results.length >= maxResults) break
      const outcome = read(text.slice(start, end), end !== undefined)
      if (outcome) results.push(bareJsonExtraction(start, end ?? text.length, outcome, end !== undefined))
    }
  }
  // Only a fuzzy search of a finished text goes on to the entire input, which is how a lone "42"
  // is found.
  if (results.length > 0 || isStreaming || !allowFuzzy || maxResults < 1) return results

  const all = text.trim() === '' ? undefined : read(text.trim(), true)
  const found: Found = { source: 'whole-string', startIndex: 0, endIndex: text.length, isComplete: true }
  return all ? [extraction(all, found, 'Entire input parsed as JSON (no fences or structure detected)')] : results
}

export const extractFirstJson = (text: unknown, options: ExtractOptions = {}): JsonExtraction | null =>
  extractJsonBlocks(text, { ...options, maxResults: 1 })[0] ?? null

/**
 * The search isn't cut to one result, because other values may come first: in 'So [1] {"a": 1}'
 * the object is second.
 */
export const extractFirstJsonObject = (text: unknown, options: ExtractOptions = {}): JsonExtraction | null =>
  extractJsonBlocks(text, options).find(({ type }) => type === 'object') ?? null

/** The text without white space around, if it looks like one document. */
function documentIn(text: string): string | undefined {
  const trimmed = text.trim()
  // A colon or quote is required, so "[1,]" is left to the search for bare blocks. Beyond the
  // longest repair the text isn't tried as a document either.
  return /^[{[]/.test(trimmed) && /[:"]/.test(trimmed) && trimmed.length <= LONGEST_REPAIR ? trimmed : undefined
}

/** A text that is one broken document is read whole, or only a fragment of it would be found. */
function repairWholeDocument(text: string, trimmed: string): JsonExtraction | undefined {
  // After a whole value only closers are a mistake of the document; a sentence is something else.
  const end = findBareBlocks(trimmed)[0]?.end
  // '{"a": 1}}' may go on, as only a closer follows its first block. '[1, 2] said "the man"' stops
  // here, and its array is found as a bare block.
  if (end !== undefined && /[^\s}\]]/.test(trimmed.slice(end))) return undefined

  for (const json of repairedForms(trimmed)) {
    const value = parseJson(json)
    // A repair that changes the outer kind is refused. A form that didn't parse counts as a
    // primitive and is skipped as well.
    if (typeOf(value) !== (trimmed[0] === '{' ? 'object' : 'array')) continue
    // The offsets refer to the untrimmed text, so one leading space makes the start 1.
    const startIndex = text.indexOf(trimmed)
    const found: Found = { source: 'whole-string', startIndex, endIndex: startIndex + trimmed.length, isComplete: true }
    const warning = 'The whole document had malformed syntax, and was repaired as one instead of read as a fragment'
    return extraction({ value, repaired: true }, found, warning)
  }
  return undefined
}
