// What a single node of a JSON Schema says of itself.
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { isExactNumber, jsonTextOf } from '../../source/json-text/format'

export type SchemaNode = Readonly<Record<string, unknown>>

/**
 * An exact number is ruled out even where it passes for a plain record, or the walkers would look
 * for schema words inside a number.
 */
export const isNode = (value: unknown): value is SchemaNode => isPlainRecord(value) && !isExactNumber(value)

/** A value in a schema, for people. `String` would throw for a long number and for `{"toString": 1}`. */
export const displayed = (value: unknown): string => (typeof value === 'string' ? value : jsonTextOf(value))

const KNOWN_SCHEMA_TYPES = new Set(['object', 'array', 'string', 'number', 'integer', 'boolean', 'null'])

export const isKnownType = (type: string): boolean => KNOWN_SCHEMA_TYPES.has(type)

/**
 * One word and a list of words both come out as a list, and whatever is no string is dropped:
 * `type: 5` and a missing `type` both give an empty list.
 */
export function listedTypes(node: SchemaNode): string[] {
  const type = ownValue(node, 'type')
  const types = Array.isArray(type) ? type : [type]
  return types.filter((one) => typeof one === 'string')
}

/**
 * True only where null is the single type left: `['null', 'string']` joins to "null,string" and
 * fails.
 */
export const isNullSchema = (node: unknown): boolean => isNode(node) && listedTypes(node).join() === 'null'

/** The members of a union, whichever of the two words it has. */
export function unionOf(node: SchemaNode): readonly unknown[] | undefined {
  // `anyOf` wins where both are lists. An empty list counts as a union too.
  return [ownValue(node, 'anyOf'), ownValue(node, 'oneOf')].find(Array.isArray)
}

/**
 * The name is all that follows the table, further slashes included; the `s` flag lets it hold line
 * breaks.
 */
const DEFINITION_REF_PATTERN = /^#\/(\$defs|definitions)\/(.+)$/s

export interface DefinitionRef {
  readonly table: string
  readonly name: string
}

export function definitionRefOf(ref: unknown): DefinitionRef | undefined {
  const [, table, name] = (typeof ref === 'string' && DEFINITION_REF_PATTERN.exec(ref)) || []
  // `~1` has to go before `~0`: "~01" then ends as "~1", where the other order would make it "/".
  return table && name ? { table, name: name.replaceAll('~1', '/').replaceAll('~0', '~') } : undefined
}

/**
 * Without a slash the index is -1, so the slice starts at 0 and gives the whole text. Escapes stay
 * as written: "#/$defs/a~1b" gives "a~1b".
 */
export const lastSegment = (ref: string): string => ref.slice(ref.lastIndexOf('/') + 1)

interface TypeLabel {
  readonly label: string
  readonly nullable: boolean
}

/** Lists of lists of lists would make a label without end. */
const DEEPEST_LABEL = 20

/**
 * A `$ref` decides before a union, and a union before `type`. Null never joins other types in the
 * label; it sets `nullable` instead.
 */
export function schemaTypeLabel(node: SchemaNode, depth = 0): TypeLabel {
  const ref = ownValue(node, '$ref')
  if (typeof ref === 'string') return { label: `ref ${lastSegment(ref)}`, nullable: false }
  if (depth > DEEPEST_LABEL) return { label: '…', nullable: false }

  const union = unionOf(node)
  if (union) {
    const others = union.filter((member) => !isNullSchema(member))
    const labels = others.map((member) => (isNode(member) ? schemaTypeLabel(member, depth + 1).label : '?'))
    return { label: labels.join(' | ') || 'null', nullable: others.length < union.length }
  }

  const types = listedTypes(node)
  const others = types.filter((type) => type !== 'null')
  const items = ownValue(node, 'items')
  const label =
    others.join() === 'array' && isNode(items)
      ? `array of ${schemaTypeLabel(items, depth + 1).label}`
      : others.join(' | ') || typeOfConst(node)
  return { label, nullable: others.length < types.length }
}

/**
 * A `const` decides before an `enum`. For null, `typeof` says "object", and so does the label.
 */
function typeOfConst(node: SchemaNode): string {
  if (!Object.hasOwn(node, 'const')) return Object.hasOwn(node, 'enum') ? 'enum' : 'any'
  const kind = isExactNumber(node.const) ? 'number' : typeof node.const
  return kind === 'string' || kind === 'number' || kind === 'boolean' ? kind : 'object'
}
