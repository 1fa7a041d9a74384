/*
 * Turns a text that arrives in pieces into a list of JSON finds. Each piece goes to the fence
 * tracker and is queued for the bare blocks, then the results are gathered: settled fences first,
 * then those that may still change, then the open one. Only when fences give nothing is the text
 * outside of them searched. The outcome is compared with the last state, which keeps its revision
 * when the results are the same.
 */
import {
  type BareBlock,
  BareBlocks,
  bareJsonExtraction,
  type CodeFence,
  DEFAULT_EXTRACT_OPTIONS,
  extractJsonBlocks,
  fencedJsonExtraction,
  type JsonExtraction,
  type ParseOutcome,
  parseJsonOrRepair,
  parseStreamingJson,
  staysUnreadable,
} from '@quendal/rich-content/json-text/extract'
import { mayHoldJson, type OpenFence, StreamFenceTracker } from './fence-tracker'
import { type ClosedValue, IncrementalJsonReader } from './json-reader'
import { sameExtractions } from './same-extractions'

export interface ExtractionState {
  /** What each holds is made when it is read, so reading them all at every piece of a long text takes long. */
  readonly results: readonly JsonExtraction[]
  /**
   * Also true when there are no results.
   */
  readonly isAllComplete: boolean
  /**
   * Counts an open fence only once it has given a result, so one without JSON so far leaves this
   * false.
   */
  readonly hasOpenFence: boolean
  /** Rises only when the results change. */
  readonly revision: number
  /**
   * Follows the text even when the revision stays.
   */
  readonly textLength: number
}

export interface ExtractorOptions {
  readonly maxResults?: number
  readonly repairEnabled?: boolean
  /**
   * Matters to `finalize` alone, and is on unless told otherwise.
   */
  readonly fuzzyOnFinalize?: boolean
}

const INITIAL_STATE: ExtractionState = {
  results: [],
  isAllComplete: true,
  hasOpenFence: false,
  revision: 0,
  textLength: 0,
}

/**
 * One value of each type, from which the other fields of a result are worked out before the real
 * value is made.
 */
const SAMPLES = { object: {}, array: [], primitive: null } as const

/** What has come of a block outside of fences. */
interface BareText {
  /**
   * Kept beside the reader for the parsers that need the text as a whole.
   */
  raw: string
  readonly json: IncrementalJsonReader
}

type Extract = (outcome: ParseOutcome) => JsonExtraction

function lazily(extract: Extract, { type, read }: ClosedValue): JsonExtraction {
  let made: { readonly value: unknown } | undefined
  // The sample is taken out again, so only the fields around it go into the result.
  const { value: _, ...found } = extract({ value: SAMPLES[type], repaired: true })
  return {
    ...found,
    get value() {
      // Wrapped in an object, so that a value of null counts as made and isn't read twice.
      made ??= { value: read() }
      return made.value
    },
  }
}

/**
 * Finds the JSON in an answer that is still arriving. At each point it finds what `extractJsonBlocks` finds in the same
 * text, but reads each character once.
 */
export class IncrementalJsonExtractor {
  readonly #options: Required<ExtractorOptions>
  #text = ''
  #state = INITIAL_STATE
  /**
   * The initial state has no results either, so without this a first piece that holds no JSON
   * would look like no change and leave the revision at 0.
   */
  #hasCommitted = false
  #fences = new StreamFenceTracker()
  #bareTexts = new Map<BareBlock, BareText>()
  #bare = this.#newBareBlocks()
  /** The results of the settled fences, and how many of those were read. */
  #fromSettled: JsonExtraction[] = []
  /**
   * Counts fences that gave nothing too, so it can be ahead of the length of the list.
   */
  #settledRead = 0
  /** Of the blocks that have ended. */
  #fromBlocks = new Map<BareBlock, JsonExtraction | undefined>()
  /** Readers of texts that nothing can mend any more. */
  #hopeless = new WeakSet<IncrementalJsonReader>()

  constructor({ maxResults, repairEnabled, fuzzyOnFinalize = true }: ExtractorOptions = {}) {
    this.#options = {
      maxResults: maxResults ?? DEFAULT_EXTRACT_OPTIONS.maxResults,
      repairEnabled: repairEnabled ?? DEFAULT_EXTRACT_OPTIONS.repairEnabled,
      fuzzyOnFinalize,
    }
  }

  getState(): ExtractionState {
    return this.#state
  }

  getText(): string {
    return this.#text
  }

  append(text: string): ExtractionState {
    this.#text += text
    this.#fences.consume(text)
    // Queued even while fences give results, since the text outside of them may be needed later.
    this.#bare.push(text)
    return this.#commit(this.#read())
  }

  setFullText(text: string): ExtractionState {
    const known = this.#text.length
    // When the new text begins with the old one, only the rest is read.
    if (text.slice(0, known) === this.#text) return this.append(text.slice(known))
    // The state stays, so the revision goes on rising from where it was.
    this.#forget()
    return this.append(text)
  }

  /** Reads the text once more as a whole, which may also mend what was broken all along. */
  finalize(): ExtractionState {
    const { maxResults, repairEnabled, fuzzyOnFinalize: allowFuzzy } = this.#options
    // Not read as a streaming text, so an object that never closed, as in `So {"a": 1`, can give a
    // result while appending and none here.
    return this.#commit(extractJsonBlocks(this.#text, { allowFuzzy, maxResults, repairEnabled }))
  }

  reset(): void {
    this.#forget()
    this.#state = INITIAL_STATE
    this.#hasCommitted = false
  }

  /**
   * Needs no new `#hopeless`, since the texts that follow get new readers.
   */
  #forget() {
    this.#text = ''
    this.#fences = new StreamFenceTracker()
    this.#bareTexts = new Map()
    this.#bare = this.#newBareBlocks()
    this.#fromSettled = []
    this.#settledRead = 0
    this.#fromBlocks = new Map()
  }

  #newBareBlocks(): BareBlocks {
    return new BareBlocks((block, text) => {
      // A block gets its text in several pieces, which gather in one entry.
      const known = this.#bareTexts.get(block) ?? { raw: '', json: new IncrementalJsonReader() }
      this.#bareTexts.set(block, known)
      known.raw += text
      known.json.feed(text)
    })
  }

  #commit(results: readonly JsonExtraction[]): ExtractionState {
    const textLength = this.#text.length
    if (this.#hasCommitted && sameExtractions(this.#state.results, results)) {
      // Keeps the very same list of results and only notes the new length.
      this.#state = { ...this.#state, textLength }
      return this.#state
    }
    this.#hasCommitted = true
    this.#state = {
      results,
      isAllComplete: results.every(({ isComplete }) => isComplete),
      hasOpenFence: results.some(({ source, isComplete }) => source === 'fenced' && !isComplete),
      revision: this.#state.revision + 1,
      textLength,
    }
    return this.#state
  }

  #read(): readonly JsonExtraction[] {
    const { maxResults } = this.#options
    const end = this.#text.length
    const { settled, suffix, open } = this.#fences.view()
    for (const fence of settled.slice(this.#settledRead)) {
      if (this.#fromSettled.length >= maxResults) break
      this.#settledRead++
      this.#fromSettled.push(...this.#readFence(fence))
    }
    // A copy, because what comes from the other fences may be different at the next piece and
    // mustn't stay in the settled list.
    const found = [...this.#fromSettled]
    for (const fence of suffix) if (found.length < maxResults) found.push(...this.#readFence(fence))
    if (open && found.length < maxResults) found.push(...this.#readOpenFence(open, end))
    if (found.length > 0 || maxResults < 1) return found

    // An open fence reaches to the end of the text for now, so brackets in it don't count as bare
    // JSON.
    const openSpan = open ? [{ fenceStart: open.fenceStart, fenceEnd: end }] : []
    this.#bare.advance(settled, [...suffix, ...openSpan], () => this.#text)
    for (const block of this.#bare.found) {
      if (found.length >= maxResults) break
      const extraction = this.#readBlock(block, end)
      if (extraction) found.push(extraction)
    }
    return found
  }

  #readFence(fence: CodeFence): JsonExtraction[] {
    const { repairEnabled } = this.#options
    const content = fence.content.trim()
    if (!mayHoldJson(fence.language) || content === '') return []
    // A fence that hasn't ended can be among the changeable ones, and its JSON may break off
    // anywhere.
    const read = fence.isComplete ? parseJsonOrRepair : parseStreamingJson
    const outcome = read(content, repairEnabled)
    return outcome ? [fencedJsonExtraction(fence, outcome, fence.isComplete)] : []
  }

  #readOpenFence({ fenceStart, contentStart, json }: OpenFence, fenceEnd: number): JsonExtraction[] {
    if (!json?.hasContent) return []
    // Line ends become plain `\n`. A `\r` at the very end goes too, as its `\n` may come with the
    // next piece. It is a function because only the slow way in `#close` needs this copy.
    const raw = () => this.#text.slice(contentStart).replace(/\r(?=\n|$)/g, '')
    const extraction = this.#close(json, raw, (outcome) =>
      fencedJsonExtraction({ fenceStart, fenceEnd }, outcome, false),
    )
    return extraction ? [extraction] : []
  }

  /** One that has ended is read once. */
  #readBlock(block: BareBlock, textEnd: number): JsonExtraction | undefined {
    const { start, end } = block
    const text = this.#bareTexts.get(block)
    // Asks with `has`, since an ended block that gave nothing is stored as undefined and mustn't
    // be parsed again.
    if (!text || this.#fromBlocks.has(block)) return this.#fromBlocks.get(block)
    const { raw, json } = text
    if (end === undefined) {
      return this.#close(
        json,
        () => raw,
        (outcome) => bareJsonExtraction(start, textEnd, outcome, false),
      )
    }
    // Asked without repair, so a value from here counts as not repaired. Either word, "none" or
    // "slow", sends the whole block to the parser instead.
    const closing = json.closeValue(false)
    const outcome =
      typeof closing === 'string'
        ? parseJsonOrRepair(raw, this.#options.repairEnabled)
        : { value: closing.read(), repaired: false }
    const extraction = outcome && bareJsonExtraction(start, end, outcome, true)
    this.#fromBlocks.set(block, extraction)
    return extraction
  }

  #close(json: IncrementalJsonReader, raw: () => string, extract: Extract): JsonExtraction | undefined {
    const { repairEnabled } = this.#options
    const closing = json.closeValue(repairEnabled)
    if (closing === 'none' || this.#hopeless.has(json)) return undefined
    // The reader can finish the value itself, so the text isn't parsed again.
    if (closing !== 'slow') return lazily(extract, closing)
    const text = raw()
    const outcome = parseStreamingJson(text, repairEnabled)
    // Spares a parse of the whole text at each further piece, once more text can't help.
    if (!outcome && staysUnreadable(text)) this.#hopeless.add(json)
    return outcome && extract(outcome)
  }
}
