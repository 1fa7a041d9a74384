import { ownValue } from '@quendal/kit/own-value'
import { definitionRefOf, isNode } from './nodes'

/** What these hold are values, not schemas. */
const VALUE_KEYS = new Set(['enum', 'const', 'default', 'examples'])
const NOTE_KEYS = new Set(['description', '$comment'])
/** What these hold is named by the schema's author, so that a name is no word of the language. */
const NAMED_KEYS = new Set(['properties', '$defs', 'definitions'])

/** Schemas may nest as deep as their text; below this they stay as they are. */
const DEEPEST = 1000

/** The schema without what only people read. */
export function stripSchemaDescriptions(value: unknown, depth = 0): unknown {
  if (depth > DEEPEST) return value
  if (Array.isArray(value)) return value.map((member) => stripSchemaDescriptions(member, depth + 1))
  if (!isNode(value)) return value
  // `fromEntries` sets `__proto__` like any other member.
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => !NOTE_KEYS.has(key))
      .map(([key, member]) => {
        if (VALUE_KEYS.has(key)) return [key, member]
        if (!NAMED_KEYS.has(key) || !isNode(member)) return [key, stripSchemaDescriptions(member, depth + 1)]
        const named = Object.entries(member).map(([name, one]) => [name, stripSchemaDescriptions(one, depth + 1)])
        return [key, Object.fromEntries(named)]
      }),
  )
}

/** The definitions that a schema refers to. */
export function collectRefNames(value: unknown): Set<string> {
  const names = new Set<string>()
  const waiting = [value]
  while (waiting.length > 0) {
    const next = waiting.pop()
    if (Array.isArray(next)) for (const member of next) waiting.push(member)
    if (!isNode(next)) continue
    const ref = definitionRefOf(ownValue(next, '$ref'))
    if (ref) names.add(ref.name)
    for (const [key, member] of Object.entries(next)) if (!VALUE_KEYS.has(key)) waiting.push(member)
  }
  return names
}
