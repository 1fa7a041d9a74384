import { isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from './turn/state'

/** What the page can do for a turn, as it travels in `client`. */
export type ClientFacts = ServerRecord

/** The page understands a tool call that is kept for the page which started the run, or for a person. */
const DELEGATED_HOLD_READ = 'delegated-hold-v1'
export const PERSON_HOLD_READ = 'delegated-hold-person-v1'
export const HOLD_READS: readonly string[] = [DELEGATED_HOLD_READ, PERSON_HOLD_READ]

/** A run without a person must not use these. */
export const PERSON_TOOLS: readonly string[] = ['ask_person']

export function parseTimestamp(text: unknown): number | null {
  const time = Date.parse(stringOrEmpty(text))
  return Number.isNaN(time) ? null : time
}

export function isFutureTime(text: unknown, now = Date.now()): boolean {
  const time = parseTimestamp(text)
  return time !== null && time > now
}

/** Until when a call is kept for somebody, as it was sent. */
export function holdUntilOf(record: ServerRecord): string | null {
  const until = textFieldOf(record.hold, 'until')
  return parseTimestamp(until) === null ? null : until
}

export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((text) => typeof text === 'string') : []

/** The texts with those of the second list that are new. */
export const joinedTexts = (texts: unknown, more: unknown): string[] => [
  ...new Set([...textsOf(texts), ...textsOf(more)]),
]

const hasEntries = (value: unknown): value is ServerRecord => isRecord(value) && Object.keys(value).length > 0

function added(facts: ClientFacts, addition: ClientFacts): ClientFacts {
  const next: Record<string, unknown> = { ...facts }
  for (const name of ['surface', 'binding_id']) {
    if (textFieldOf(facts, name) === '' && textFieldOf(addition, name) !== '') next[name] = addition[name]
  }
  if (addition.chat_input === true) next.chat_input = true
  for (const name of ['reads', 'capabilities']) {
    const joined = joinedTexts(facts[name], addition[name])
    if (joined.length > textsOf(facts[name]).length) next[name] = joined
  }
  if (hasEntries(addition.state)) next.state = { ...addition.state, ...(isRecord(facts.state) && facts.state) }
  return next
}

/** What stands in the facts already counts, and each addition fills in what is missing. */
export function mergeClientFacts(
  base: ClientFacts | null | undefined,
  ...additions: readonly (ClientFacts | null | undefined)[]
): ClientFacts | undefined {
  const merged = additions.reduce<ClientFacts>((facts, addition) => (addition ? added(facts, addition) : facts), {
    ...base,
  })
  return base || hasEntries(merged) ? merged : undefined
}
