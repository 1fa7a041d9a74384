/*
 * Decides whether a JSON value is a JSON Schema and which wrapper, if any, it came in.
 * `detectSchemaDocument` tries the wrappers from the most particular to the least and takes the
 * value itself last; each time `looksLikeJsonSchema` must accept the inner value. Members are read
 * with `ownValue` and `Object.hasOwn`, so that names such as `constructor` are not found on the
 * prototype.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isKnownType, isNode, listedTypes, type SchemaNode } from './nodes'

/**
 * `form` tells which other members there are. A name, description or `strict` that is absent or of
 * the wrong type is null, so a check can tell "not given" from false.
 */
export type SchemaWrapper =
  | { readonly form: 'bare' }
  | {
      readonly form: 'output_envelope' | 'response_format'
      readonly name: string | null
      readonly description: string | null
      readonly strict: boolean | null
    }
  | {
      readonly form: 'tool'
      readonly name: string | null
      readonly description: string | null
      /** The member that held the schema. */
      readonly key: 'parameters' | 'input_schema'
    }

export interface SchemaDocument {
  readonly wrapper: SchemaWrapper
  readonly schema: SchemaNode
}

const isNodeList = (value: unknown) => Array.isArray(value) && value.every(isNode)

/** The words that mark a schema which names no properties, each with what it must hold. */
const SCHEMA_SIGNS: Readonly<Record<string, (value: unknown) => boolean>> = {
  // An empty list is no sign here, though `isNodeList` accepts one, since `every` holds for an
  // empty list.
  items: (value) => isNode(value) || (isNodeList(value) && (value as unknown[]).length > 0),
  required: (value) => Array.isArray(value) && value.every((name) => typeof name === 'string'),
  additionalProperties: (value) => typeof value === 'boolean' || isNode(value),
  enum: Array.isArray,
  anyOf: isNodeList,
  oneOf: isNodeList,
  allOf: isNodeList,
  $defs: isNode,
  definitions: isNode,
  $ref: (value) => typeof value === 'string',
}

/** The value of a kind is never a schema, whatever else it holds. */
const isCandidate = (value: unknown): value is SchemaNode =>
  isNode(value) && typeof ownValue(value, '__kind') !== 'string'

export function looksLikeJsonSchema(value: unknown): value is SchemaNode {
  if (!isCandidate(value)) return false
  const dialect = ownValue(value, '$schema')
  // A value that names a JSON Schema dialect needs no other sign.
  if (typeof dialect === 'string' && /json-schema/i.test(dialect)) return true
  const types = listedTypes(value)
  const isTyped = types.length > 0 && types.every(isKnownType)
  // Without a known type, only a list of choices lets a value go on. One unknown type among
  // several is enough to fail `isTyped`.
  if (!isTyped && !Array.isArray(ownValue(value, 'anyOf')) && !Array.isArray(ownValue(value, 'oneOf'))) return false
  const properties = ownValue(value, 'properties')
  // If there are properties, they alone decide: `{"type": "object", "properties": {"a": 1}}` is
  // refused, whatever else it holds.
  if (isNode(properties)) return Object.values(properties).every(isNode)
  // A type alone is too common in plain data. `{"type": "string"}` is refused, and with `"enum":
  // ["a"]` beside it, it is taken.
  return Object.entries(SCHEMA_SIGNS).some(([key, test]) => Object.hasOwn(value, key) && test(value[key]))
}

const textOf = (value: unknown): string | null => (typeof value === 'string' && value !== '' ? value : null)

const namesOf = (record: SchemaNode) => ({
  name: textOf(ownValue(record, 'name')),
  description: textOf(ownValue(record, 'description')),
})

function strictOf(record: SchemaNode): boolean | null {
  const strict = ownValue(record, 'strict')
  return typeof strict === 'boolean' ? strict : null
}

/** The schema in a value, and what it is wrapped in. */
export function detectSchemaDocument(value: unknown): SchemaDocument | null {
  if (!isCandidate(value)) return null
  const format = ownValue(value, 'json_schema')
  // If the inner value is no schema, the search goes on with the other forms and does not end
  // here.
  if (ownValue(value, 'type') === 'json_schema' && isNode(format)) {
    const schema = ownValue(format, 'schema')
    if (looksLikeJsonSchema(schema))
      return { wrapper: { form: 'response_format', ...namesOf(format), strict: strictOf(format) }, schema }
  }
  const inner = ownValue(value, 'schema')
  const isNamed = Object.hasOwn(value, 'name') || Object.hasOwn(value, 'strict')
  // A bare `schema` member is not enough: a `name` or `strict` must stand beside it, and the value
  // must have no `type` of its own.
  if (!Object.hasOwn(value, 'type') && isNamed && looksLikeJsonSchema(inner))
    return { wrapper: { form: 'output_envelope', ...namesOf(value), strict: strictOf(value) }, schema: inner }

  // A tool must have a name that is a string. If both members hold schemas, `parameters` wins.
  for (const key of ['parameters', 'input_schema'] as const) {
    const schema = ownValue(value, key)
    if (typeof ownValue(value, 'name') === 'string' && looksLikeJsonSchema(schema))
      return { wrapper: { form: 'tool', ...namesOf(value), key }, schema }
  }
  return looksLikeJsonSchema(value) ? { wrapper: { form: 'bare' }, schema: value } : null
}
