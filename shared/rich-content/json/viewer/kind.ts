/*
 * Finds the `__kind` that a JSON value carries or that a schema pins down, and tells roughly
 * whether a value is a schema. Both look at the value itself and at the members under which
 * schemas are commonly wrapped, reading own properties through `ownValue`.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isJsonObject } from './tables'

export interface JsonKind {
  readonly kind: string
  /** Whether the value is of that kind, or describes it. */
  readonly form: 'data' | 'schema'
}

const isName = (value: unknown): value is string => typeof value === 'string' && value !== ''

/**
 * Gives undefined for anything but an object, so calls can be nested without checks between them.
 */
const memberOf = (value: unknown, key: string): unknown => (isJsonObject(value) ? ownValue(value, key) : undefined)

const SCHEMA_MEMBERS = ['schema', 'parameters', 'input_schema', 'output_schema']

export function detectJsonKind(value: unknown): JsonKind | undefined {
  if (!isJsonObject(value)) return undefined
  const own = ownValue(value, '__kind')
  // A string here settles it: an empty one means no kind, and the schemas aren't searched.
  if (typeof own === 'string') return isName(own) ? { kind: own, form: 'data' } : undefined
  const schemas = [
    value,
    ...SCHEMA_MEMBERS.map((name) => ownValue(value, name)),
    memberOf(ownValue(value, 'json_schema'), 'schema'),
  ]
  // The order of the list decides: the value itself comes before its wrapped schemas.
  const kind = schemas.map(pinnedKind).find(isName)
  return kind === undefined ? undefined : { kind, form: 'schema' }
}

/** The one kind that a schema allows. */
function pinnedKind(schema: unknown): unknown {
  // `{"properties": {"__kind": {"enum": ["a"]}}}` gives `a`; with `["a", "b"]` nothing is pinned.
  const tag = memberOf(memberOf(schema, 'properties'), '__kind')
  const pinned = memberOf(tag, 'const')
  if (isName(pinned)) return pinned
  const choices = memberOf(tag, 'enum')
  return Array.isArray(choices) && choices.length === 1 ? choices[0] : undefined
}

/** A quick look. The schema view itself looks closer. */
export function isSchemaLike(value: unknown): boolean {
  if (!isJsonObject(value)) return false
  return (
    isJsonObject(ownValue(value, 'properties')) ||
    typeof ownValue(value, '$schema') === 'string' ||
    ['object', 'array'].includes(ownValue(value, 'type') as string) ||
    [...SCHEMA_MEMBERS, 'json_schema'].some((name) =>
      ['properties', 'schema'].some((inner) => isJsonObject(memberOf(ownValue(value, name), inner))),
    )
  )
}
