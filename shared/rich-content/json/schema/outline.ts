/*
 * Flattens a JSON Schema into rows, each parent before its children, and counts what the rows
 * hold. `outlineSchema` keeps a stack of visits: each one is resolved, asked for its children,
 * turned into a row by `rowOf`, and its children go back on the stack. The set of definitions
 * already opened travels with each visit, which is what ends a schema that contains itself.
 * `schemaStats` works from finished rows and needs the schema itself only for its size in bytes.
 */
import { ownValue } from '@quendal/kit/own-value'
import { jsonTextOf } from '../../source/json-text/format'
import {
  type DefinitionRef,
  definitionRefOf,
  displayed,
  isNode,
  isNullSchema,
  lastSegment,
  type SchemaNode,
  schemaTypeLabel,
  unionOf,
} from './nodes'

export interface SchemaFieldRow {
  /** Which row it is. */
  readonly pointer: string
  /** Empty for the root, "[]" for the items of a list, "#1" and so on for the members of a union. */
  readonly name: string
  /**
   * 0 for the root, and one more for each step down, be it a property, the items of a list or a
   * member of a union.
   */
  readonly depth: number
  readonly typeLabel: string
  readonly required: boolean
  readonly nullable: boolean
  readonly description: string | null
  /**
   * Also filled from an `enum` with a single choice, which pins the value just as `const` does.
   */
  readonly constValue: string | null
  /**
   * Empty where the `enum` has one choice, since `constValue` holds that one.
   */
  readonly enumValues: readonly string[]
  /** The schema pins a kind here. */
  readonly kindTag: boolean
  readonly constraints: readonly string[]
  /**
   * Says what the schema has, so it can be true where the row limit kept the children out.
   */
  readonly hasChildren: boolean
  readonly refName: string | null
}

export const OUTLINE_ROW_LIMIT = 2000

/**
 * Rows list their constraints in this order, not in the schema's: `uniqueItems` written before
 * `maxItems` still comes after it.
 */
const CONSTRAINT_KEYS = [
  'format',
  'pattern',
  'minLength',
  'maxLength',
  'minimum',
  'maximum',
  'exclusiveMinimum',
  'exclusiveMaximum',
  'multipleOf',
  'minItems',
  'maxItems',
  'uniqueItems',
  'minProperties',
  'maxProperties',
  'default',
]

interface Visit {
  readonly node: SchemaNode
  readonly name: string
  readonly pointer: string
  readonly depth: number
  readonly required: boolean
  /** The definitions that lead here. */
  readonly seen: ReadonlySet<string>
}

/**
 * A node as its row shows it. `seen` is what its children inherit, so it includes the definition
 * just opened.
 */
interface Resolved {
  readonly node: SchemaNode
  readonly refName: string | null
  readonly seen: ReadonlySet<string>
}

/** The definition that a node refers to, with the node's own words laid over it. */
function resolveDefinitionRef(
  root: SchemaNode,
  node: SchemaNode,
  { table, name }: DefinitionRef,
  seen: ReadonlySet<string>,
): SchemaNode | undefined {
  const definitions = ownValue(root, table)
  const definition = isNode(definitions) ? ownValue(definitions, name) : undefined
  // A definition that is already open on the way here is not opened again; without this a
  // recursive schema would add rows until the limit.
  if (!isNode(definition) || seen.has(name)) return undefined
  // The `$ref` is taken off because `schemaTypeLabel` looks at it first and would name the
  // reference instead of the definition's type.
  const { $ref: _, ...words } = node
  return { ...definition, ...words }
}

/** The fields of a schema as rows, each before its children. */
export function outlineSchema(
  schema: SchemaNode,
  limit = OUTLINE_ROW_LIMIT,
  { resolveRefs = false }: { readonly resolveRefs?: boolean } = {},
): SchemaFieldRow[] {
  // Without `resolveRefs` the name is the raw last segment, "a~1b"; with it, the unescaped key of
  // the definition, "a/b".
  function resolve(node: SchemaNode, seen: ReadonlySet<string>): Resolved {
    const ref = ownValue(node, '$ref')
    if (!resolveRefs) return { node, refName: typeof ref === 'string' ? lastSegment(ref) : null, seen }
    const definition = definitionRefOf(ref)
    if (!definition) return { node, refName: null, seen }
    const found = resolveDefinitionRef(schema, node, definition, seen)
    // Where nothing was found the node keeps its `$ref`, so its label still reads "ref …". The set
    // is copied, not added to, because siblings share it and each may open the same definition.
    return { node: found ?? node, refName: definition.name, seen: found ? new Set([...seen, definition.name]) : seen }
  }

  // Looks through a reference first, so that items which point at an object count. Plain items
  // such as `{ type: 'string' }` get no row, as "array of string" in the parent's label tells it
  // all.
  const hasFields = (node: unknown, seen: ReadonlySet<string>): node is SchemaNode => {
    if (!isNode(node)) return false
    const { node: resolved } = resolve(node, seen)
    return isNode(ownValue(resolved, 'properties')) || isNode(ownValue(resolved, 'items'))
  }

  function childrenOf({ node, seen }: Resolved, { pointer, depth }: Visit): Visit[] {
    const child = (member: SchemaNode, name: string, path: string, required = true): Visit => ({
      node: member,
      name,
      pointer: `${pointer}/${path}`,
      depth: depth + 1,
      required,
      seen,
    })
    const required = ownValue(node, 'required')
    // `displayed` turns entries that are no strings into text without throwing, and a set keeps
    // the lookup quick for a long list.
    const names = new Set(Array.isArray(required) ? required.map(displayed) : [])
    const properties = ownValue(node, 'properties')
    const items = ownValue(node, 'items')
    // Union members are numbered after null and those without fields are left out. In `[null,
    // array, object]` the array is "#1" with `anyOf/0`, although it stands at index 1. The pointer
    // thus tells rows apart and is no address in the schema.
    return [
      ...Object.entries(isNode(properties) ? properties : {}).flatMap(([name, member]) =>
        isNode(member) ? [child(member, name, `properties/${name}`, names.has(name))] : [],
      ),
      ...(hasFields(items, seen) ? [child(items, '[]', 'items')] : []),
      ...(unionOf(node) ?? [])
        .filter((member) => !isNullSchema(member) && hasFields(member, seen))
        .map((member, index) => child(member as SchemaNode, `#${index + 1}`, `anyOf/${index}`)),
    ]
  }

  const rows: SchemaFieldRow[] = []
  // A stack of its own instead of recursion, so the depth of a schema does not weigh on the call
  // stack.
  const waiting: Visit[] = [{ node: schema, name: '', pointer: '#', depth: 0, required: true, seen: new Set() }]
  for (let visit = waiting.pop(); visit && rows.length < limit; visit = waiting.pop()) {
    const resolved = resolve(visit.node, visit.seen)
    const children = childrenOf(resolved, visit)
    rows.push(rowOf(visit, resolved, children.length > 0))
    // The last one pushed is the first one popped, so the children go in backwards to come out in
    // schema order.
    for (const child of children.reverse()) waiting.push(child)
  }
  return rows
}

function rowOf({ name, pointer, depth, required }: Visit, { node, refName }: Resolved, hasChildren: boolean) {
  const { label, nullable } = schemaTypeLabel(node)
  const choices = ownValue(node, 'enum')
  const values = Array.isArray(choices) ? choices.map(displayed) : []
  // `hasOwn` and not a look at the value, so that `const: null` counts as a pinned value.
  const constValue = Object.hasOwn(node, 'const')
    ? displayed(node.const)
    : values.length === 1
      ? (values[0] ?? null)
      : null
  const description = ownValue(node, 'description')
  return {
    pointer,
    name,
    depth,
    typeLabel: label,
    required,
    nullable,
    description: typeof description === 'string' && description !== '' ? description : null,
    constValue,
    enumValues: values.length > 1 ? values : [],
    kindTag: name === '__kind' && constValue !== null,
    constraints: CONSTRAINT_KEYS.filter((key) => Object.hasOwn(node, key)).map((key) =>
      key === 'uniqueItems' ? key : `${key}: ${displayed(node[key])}`,
    ),
    hasChildren,
    refName,
  }
}

export interface SchemaStats {
  readonly fields: number
  readonly objects: number
  readonly arrays: number
  readonly enums: number
  readonly maxDepth: number
  readonly kinds: readonly string[]
  readonly bytes: number
}

/**
 * Counts cover only the rows passed in. The default outline leaves references closed and stops at
 * the row limit.
 */
export function schemaStats(schema: SchemaNode, rows = outlineSchema(schema)): SchemaStats {
  const count = (test: (row: SchemaFieldRow) => boolean) => rows.filter(test).length
  // The root, the items of a list and the members of a union are rows but not fields. An array is
  // known by the start of its label, which may go on as "array of string".
  return {
    fields: count(({ depth, name }) => depth > 0 && name !== '[]' && !name.startsWith('#')),
    objects: count(({ typeLabel }) => typeLabel === 'object'),
    arrays: count(({ typeLabel }) => typeLabel.startsWith('array')),
    enums: count(({ enumValues }) => enumValues.length > 0),
    maxDepth: rows.reduce((deepest, { depth }) => Math.max(deepest, depth), 0),
    kinds: [...new Set(rows.flatMap(({ kindTag, constValue }) => (kindTag && constValue ? [constValue] : [])))],
    bytes: new TextEncoder().encode(jsonTextOf(schema)).length,
  }
}
