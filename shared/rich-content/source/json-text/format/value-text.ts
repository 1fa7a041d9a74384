import { isExactNumber } from './exact-numbers'

/** Objects that each hold the next one twice would double at every level. From here on each is written once. */
const MEMBERS_WRITTEN_FREELY = 1_000_000

interface OpenValue {
  readonly value: object
  /** Nothing for an array. */
  readonly keys?: readonly string[]
  readonly count: number
  at: number
  hasMembers: boolean
}

export interface ValueTextOptions {
  /** In the order of the person's language, at every level. */
  readonly sortKeys?: boolean
}

/**
 * The value as JSON without white space, and "null" for what has no JSON form. Unlike the engine's own writer it takes
 * any value: an object inside itself becomes null, a big integer its digits, and nothing recurses.
 */
export function jsonTextOf(value: unknown, { sortKeys = false }: ValueTextOptions = {}): string {
  const open: OpenValue[] = []
  const inside = new Set<object>()
  const written = new Set<object>()
  let members = 0
  let text = ''

  /** Writes a single value, or the beginning of a container. */
  function begin(next: unknown): void {
    if (typeof next !== 'object' || next === null || isExactNumber(next)) {
      text += scalarText(next) ?? 'null'
      return
    }
    if (inside.has(next) || (members > MEMBERS_WRITTEN_FREELY && written.has(next))) {
      text += 'null'
      return
    }
    inside.add(next)
    written.add(next)
    const keys = Array.isArray(next) ? undefined : Object.keys(next)
    if (sortKeys) keys?.sort((one, other) => one.localeCompare(other))
    text += keys ? '{' : '['
    open.push({ value: next, keys, count: keys?.length ?? (next as unknown[]).length, at: 0, hasMembers: false })
  }

  begin(jsonForm(value))
  while (open.length > 0) {
    const container = open[open.length - 1] as OpenValue
    if (container.at === container.count) {
      text += container.keys ? '}' : ']'
      inside.delete(container.value)
      open.pop()
      continue
    }
    const key = container.keys?.[container.at]
    const member = jsonForm((container.value as Record<string | number, unknown>)[key ?? container.at])
    container.at++
    if (key !== undefined && isAbsent(member)) continue
    members++
    if (container.hasMembers) text += ','
    container.hasMembers = true
    if (key !== undefined) text += `${JSON.stringify(key)}:`
    begin(member)
  }
  return text
}

const isAbsent = (value: unknown) => value === undefined || typeof value === 'function' || typeof value === 'symbol'

/** Dates and their like say themselves what they are in JSON. */
function jsonForm(value: unknown): unknown {
  const form = (value as { toJSON?: unknown } | null | undefined)?.toJSON
  return typeof value === 'object' && typeof form === 'function' ? form.call(value, '') : value
}

const scalarText = (value: unknown): string | undefined =>
  typeof value === 'bigint' ? String(value) : JSON.stringify(value)
