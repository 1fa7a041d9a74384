import { stringifyJsonForm } from '../format'
import { JsonDocument } from '../viewer/document'
import { type FieldEntry, listFields } from './fields'
import {
  applyShrinkRules,
  autoSliceRules,
  DEFAULT_TRUNCATION,
  type ShrinkRules,
  type SliceRule,
  type TruncationRule,
} from './rules'

/** A value that is being shrunk, with what was found in it. */
export interface ShrinkSource {
  readonly document: JsonDocument
  /** The largest first. */
  readonly fields: readonly FieldEntry[]
  /** Without white space. */
  readonly size: number
}

export interface ShrinkState {
  readonly input: string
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

function sourceOf(document: JsonDocument): ShrinkSource {
  const fields = listFields(document.value).toSorted((one, other) => other.charCount - one.charCount)
  return { document, fields, size: document.layout(0).length }
}

/** Takes another text. Rules outlive one that is no JSON, since it may be half typed. */
export function withInput(state: ShrinkState, input: string): ShrinkState {
  const { source: _, parseError: __, ...rest } = state
  if (input.trim() === '') return { ...rest, input, ...(state.handEdit !== undefined && { handEdit: '' }) }
  const document = new JsonDocument(input)
  const { fault } = document.json
  if (fault) return { ...state, input, parseError: fault.message }
  return { ...EMPTY, input, source: sourceOf(document) }
}

export const startWith = (input: string): ShrinkState => withInput(EMPTY, input)

/** Any change of a rule makes the result anew. */
export function withRules(state: ShrinkState, change: Partial<ShrinkState>): ShrinkState {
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
  const long = autoTruncate
    ? (source?.fields ?? []).filter(({ type, charCount }) => type === 'string' && charCount > autoThreshold)
    : []
  return {
    truncations: new Map(long.map(({ pathStr }) => [pathStr, rule])),
    slices: source && autoArrays ? autoSliceRules(source.document.value, arrayKeepN) : new Map<string, SliceRule>(),
  }
}

/** The smaller JSON. Where no rule is set, it is the text as it was written. */
export function shrunkText({ document }: ShrinkSource, rules: ShrinkRules): string {
  const { truncations, stubs, slices, maxDepth } = rules
  const isWhole = maxDepth === undefined && !truncations?.size && !stubs?.size && !slices?.size
  return isWhole ? document.prettyText : stringifyJsonForm(applyShrinkRules(document.value, rules), 'expanded')
}

/** In percent; 0 when nothing is saved. */
export const savingOf = (before: number, after: number): number =>
  before === 0 ? 0 : Math.max(0, Math.round((1 - after / before) * 100))
