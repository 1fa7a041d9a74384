import { atOnce, readJsonTextInSlices, type Slices, writeJsonFormInSlices } from '../../source/json-text/format'
import { JsonDocument, READ_AT_ONCE_CHARS } from '../viewer/document'
import { type FoundFields, findFields } from './fields'
import {
  DEFAULT_TRUNCATION,
  type ShrinkRules,
  type SliceRule,
  shrinkJsonText,
  sliceRulesFor,
  type TruncationRule,
} from './rules'
import { sortInSlices } from './sort-in-slices'

/** A value that is being shrunk, with what was found in it. */
export interface ShrinkSource extends FoundFields {
  readonly document: JsonDocument
}

export interface ShrinkState {
  readonly input: string
  /** The input is a long text that hasn't been read yet. All else here still belongs to the text before it. */
  readonly isUnread?: boolean
  /** The last text that was JSON. */
  readonly source?: ShrinkSource
  readonly parseError?: string
  readonly truncations: ReadonlyMap<string, TruncationRule>
  readonly stubs: ReadonlyMap<string, string>
  readonly slices: ReadonlyMap<string, SliceRule>
  /** By the texts of their paths. */
  readonly selection: ReadonlySet<string>
  /** The result as somebody changed it by hand. It stands until a rule changes. */
  readonly handEdit?: string
}

export interface ShrinkSettings {
  readonly autoTruncate: boolean
  readonly autoThreshold: number
  readonly leadChars: number
  readonly tailChars: number
  readonly autoArrays: boolean
  readonly arrayKeepN: number
  readonly maxDepth: number | undefined
}

const NO_RULES = { truncations: new Map(), stubs: new Map(), slices: new Map() } as const

const EMPTY: ShrinkState = { ...NO_RULES, input: '', selection: new Set() }

type InputReading = Required<Pick<ShrinkState, 'source'>> | Required<Pick<ShrinkState, 'parseError'>>

export function* readInput(input: string): Slices<InputReading> {
  const document = new JsonDocument(input)
  yield* document.readInSlices()
  const { fault } = document.json
  if (fault) return { parseError: fault.message }
  const found = yield* findFields(document.value)
  const largestFirst = yield* sortInSlices(found.fields, (one, other) => other.charCount - one.charCount)
  return { source: { ...found, fields: largestFirst, document } }
}

/** Rules outlive a text that is no JSON, since it may be half typed. */
export const withReading = ({ isUnread: _, ...state }: ShrinkState, reading: InputReading): ShrinkState =>
  'parseError' in reading ? { ...state, ...reading } : { ...EMPTY, input: state.input, ...reading }

/** Takes another text, and reads it unless it is long. */
export function withInput(state: ShrinkState, input: string): ShrinkState {
  if (input.trim() === '') {
    const { source: _, parseError: __, isUnread: ___, ...rest } = state
    return { ...rest, input, ...(state.handEdit !== undefined && { handEdit: '' }) }
  }
  if (input.length > READ_AT_ONCE_CHARS) return { ...state, input, isUnread: true }
  return withReading({ ...state, input }, atOnce(readInput(input)))
}

export const startWith = (input: string): ShrinkState => withInput(EMPTY, input)

/** Any change of a rule makes the result anew, unless the text that it would be made of is broken. */
export function withRules(state: ShrinkState, change: Partial<ShrinkState>): ShrinkState {
  if (state.parseError !== undefined) return { ...state, ...change }
  const { handEdit: _, ...rest } = state
  return { ...rest, ...change }
}

export const withoutRules = (state: ShrinkState): ShrinkState => withRules(state, NO_RULES)

export function changed<Value>(
  map: ReadonlyMap<string, Value>,
  paths: Iterable<string>,
  value: Value | undefined,
): Map<string, Value> {
  const next = new Map(map)
  for (const path of paths) {
    if (value === undefined) next.delete(path)
    else next.set(path, value)
  }
  return next
}

/** The rules that follow from the settings alone. */
export function automaticRules(source: ShrinkSource | undefined, settings: ShrinkSettings) {
  const { autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN } = settings
  const rule: TruncationRule = { ...DEFAULT_TRUNCATION, leadChars, tailChars }
  const { fields, lists } = source ?? { fields: [], lists: [] }
  const shortFrom = fields.findIndex(({ charCount }) => charCount <= autoThreshold)
  const long = autoTruncate ? fields.slice(0, shortFrom === -1 ? undefined : shortFrom) : []
  return {
    truncations: new Map(long.flatMap(({ type, pathStr }) => (type === 'string' ? [[pathStr, rule]] : []))),
    slices: sliceRulesFor(autoArrays ? lists : [], arrayKeepN),
  }
}

/** The smaller JSON. Where no rule is set, it is the text as it was written. */
export function* shrunkText({ document }: ShrinkSource, rules: ShrinkRules): Slices<string> {
  const { truncations, stubs, slices, maxDepth } = rules
  const isWhole = maxDepth === undefined && !truncations?.size && !stubs?.size && !slices?.size
  if (isWhole) {
    yield* document.layInSlices()
    return document.prettyText
  }
  const text = yield* shrinkJsonText(document.json, rules)
  return yield* writeJsonFormInSlices(yield* readJsonTextInSlices(text), 'expanded')
}

/** In percent; 0 when nothing is saved. */
export const savingOf = (before: number, after: number): number =>
  before === 0 ? 0 : Math.max(0, Math.round((1 - after / before) * 100))
