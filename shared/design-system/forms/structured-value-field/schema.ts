// How a value is edited, by its JSON Schema. Schemas come from outside, so names are looked up as own keys.
import { fieldLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'

export type Schema = Readonly<Record<string, unknown>>

/** The local references that were followed on the way to a part. One that comes back ends the form there. */
export type Trail = readonly string[]

/** Tells the kinds of records apart, and is never shown as a field. */
export const KIND_KEY = '__kind'

/**
 * Limits one call of `resolve`; following a reference and unwrapping an alternative each take a
 * step.
 */
const MOST_STEPS = 8
/**
 * Limits the references along a whole path, since the trail is handed down from part to part.
 */
const LONGEST_TRAIL = 16
/**
 * Stands in for whatever is no record. It has no type and no properties, so it leads to `json`
 * mode.
 */
const NO_SCHEMA: Schema = {}

/**
 * `typeof` says 'object' for null and arrays too, so both are ruled out by hand.
 */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

interface Resolution {
  readonly schema: Schema
  readonly trail: Trail
  /**
   * Also set when the trail is full, even if no reference came back.
   */
  readonly cyclic: boolean
}

/** The one alternative that is left without "null". */
function onlyAlternative(node: Schema): unknown {
  // `anyOf` is taken first if it is an array. A text or null leaves the text; a text or a number
  // leaves two, so there is no answer.
  const alternatives = [ownValue(node, 'anyOf'), ownValue(node, 'oneOf')].find(Array.isArray)
  const others = alternatives?.filter((member) => !(isRecord(member) && ownValue(member, 'type') === 'null'))
  return others?.length === 1 ? others[0] : undefined
}

/**
 * Follows references and single alternatives until neither is left. The node is replaced at each
 * step, so keys beside a `$ref` or an `anyOf` don't carry over to what it leads to.
 */
function resolve(start: unknown, root: Schema, path: Trail): Resolution {
  let node = start
  let trail = path
  for (let step = 0; step < MOST_STEPS && isRecord(node); step++) {
    const reference = ownValue(node, '$ref')
    if (typeof reference === 'string' && reference.startsWith('#/')) {
      if (trail.includes(reference) || trail.length >= LONGEST_TRAIL) return { schema: NO_SCHEMA, trail, cyclic: true }
      // '#/$defs/node' becomes the names `$defs` and `node`, looked up one inside the other from
      // the root. A missing name gives undefined, and the rest of the path stays undefined.
      const target = reference
        .slice(2)
        .split('/')
        .reduce<unknown>((value, name) => (isRecord(value) ? ownValue(value, name) : undefined), root)
      // A reference that leads nowhere ends the search with the node that holds it.
      if (!isRecord(target)) break
      trail = [...trail, reference]
      node = target
      continue
    }
    const alternative = onlyAlternative(node)
    if (alternative === undefined) break
    node = alternative
  }
  return { schema: isRecord(node) ? node : NO_SCHEMA, trail, cyclic: false }
}

export const schemaOf = (schema: unknown): Schema => (isRecord(schema) ? schema : NO_SCHEMA)

/**
 * Starts with an empty trail; a cycle comes back as the empty schema.
 */
export const resolveSchema = (schema: unknown, root: unknown): Schema => resolve(schema, schemaOf(root), []).schema

/** The schema's type, without "null" beside it. */
export function typeOf(schema: Schema): unknown {
  // ['integer', 'null'] gives 'integer'; ['string', 'number'] gives undefined, as no single input
  // could be picked. A plain 'null' is returned as it is.
  const type = ownValue(schema, 'type')
  if (!Array.isArray(type)) return type
  const others = type.filter((word) => word !== 'null')
  return others.length === 1 ? others[0] : undefined
}

type ScalarKind = 'boolean' | 'number' | 'string'

const SCALAR_KINDS: Readonly<Record<string, ScalarKind>> = {
  boolean: 'boolean',
  number: 'number',
  integer: 'number',
  string: 'string',
}

/** The texts among which the value is one; nothing when there is no such list. */
export function choicesOf(schema: Schema): string[] | undefined {
  const members = ownValue(schema, 'enum')
  // One member that is no text, null included, turns the whole list down.
  return Array.isArray(members) && members.length > 0 && members.every((member) => typeof member === 'string')
    ? members
    : undefined
}

function scalarKind(schema: Schema): ScalarKind | undefined {
  const type = typeOf(schema)
  if (typeof type === 'string') return ownValue(SCALAR_KINDS, type)
  // A list of texts without a type is enough to be edited as text.
  return type === undefined && choicesOf(schema) ? 'string' : undefined
}

const propertiesOf = (schema: Schema): Schema => schemaOf(ownValue(schema, 'properties'))

export const fieldNames = (schema: Schema): string[] =>
  Object.keys(propertiesOf(schema)).filter((name) => name !== KIND_KEY)

export const propertySchema = (schema: Schema, name: string): Schema => schemaOf(ownValue(propertiesOf(schema), name))

/** The kind that records of this schema carry. */
export function declaredKind(schema: Schema): string | undefined {
  const tag = propertySchema(schema, KIND_KEY)
  const choices = choicesOf(tag)
  // `const` goes first; an `enum` with a single text says the same.
  const kind = ownValue(tag, 'const') ?? (choices?.length === 1 ? choices[0] : undefined)
  return typeof kind === 'string' ? kind : undefined
}

export function labelOf(name: string, schema: Schema): string {
  const title = ownValue(schema, 'title')
  // A blank title counts as none, and the raw name is the last resort.
  return typeof title === 'string' && title.trim() !== '' ? title : fieldLabel(name) || name
}

/**
 * `trail` is carried by the modes whose fields are laid out further, so that they go on with it.
 */
export type StructuredFieldMode =
  | { readonly mode: 'scalar'; readonly schema: Schema; readonly kind: ScalarKind }
  | { readonly mode: 'stringlist'; readonly schema: Schema }
  | { readonly mode: 'objects'; readonly schema: Schema; readonly item: Schema; readonly trail: Trail }
  | { readonly mode: 'object'; readonly schema: Schema; readonly trail: Trail }
  | { readonly mode: 'json'; readonly schema: Schema }

export function fieldMode(node: unknown, root: Schema, path: Trail): StructuredFieldMode {
  // Keeps the node as it came, references included; `JsonEditor` resolves it again from the root
  // for its hint.
  const json = { mode: 'json', schema: schemaOf(node) } as const
  const { schema, trail, cyclic } = resolve(node, root, path)
  if (cyclic) return json
  const kind = scalarKind(schema)
  if (kind) return { mode: 'scalar', schema, kind }
  const type = typeOf(schema)
  if (type === 'array') {
    // Goes on with the array's own trail, so a reference that led to the array is noticed when its
    // items return to it.
    const item = resolve(ownValue(schema, 'items'), root, trail)
    if (item.cyclic) return json
    if (scalarKind(item.schema) === 'string') return { mode: 'stringlist', schema }
    // Items must say 'object' themselves; for a value on its own, `properties` are enough.
    const hasRecords = typeOf(item.schema) === 'object' && fieldNames(item.schema).length > 0
    return hasRecords ? { mode: 'objects', schema, item: item.schema, trail: item.trail } : json
  }
  const isObject = type === 'object' || isRecord(ownValue(schema, 'properties'))
  return isObject && fieldNames(schema).length > 0 ? { mode: 'object', schema, trail } : json
}

export function structuredShape(schema: unknown): 'list' | 'object' | 'json' {
  const { mode } = fieldMode(schema, schemaOf(schema), [])
  // Scalars and lists of texts come out as 'json' here too.
  return mode === 'objects' ? 'list' : mode === 'object' ? 'object' : 'json'
}

/** Whether a form for the mode can show the value. What it can't show, it would write over. */
export function fitsMode({ mode }: StructuredFieldMode, value: unknown): boolean {
  // Nothing is there to be written over, so a missing value fits each mode.
  if (value == null) return true
  if (mode === 'object') return isRecord(value)
  if (mode === 'objects') return Array.isArray(value)
  if (mode === 'stringlist') return Array.isArray(value) && value.every((item) => typeof item === 'string')
  // A scalar input takes any value that is no object, even of another kind: 5 fits a text field.
  return mode === 'json' || typeof value !== 'object'
}
