/*
 * Turns the stored form of a kind, a list of fields and a separate list of edges to other kinds,
 * into the schema that the value checks read. The edges are grouped by dotted path first, and a
 * lookup over them is handed down with the path, so that a field inside an inline object finds its
 * kinds under the names around it. A field gets its form from its type, then the flags and values
 * that are really set. A field of an unknown type is dropped without a word, but a missing list or
 * an edge that contradicts its field throws and ends the whole conversion.
 */
import type { ScalarType } from '../field-types'
import type { FieldForm, KindField, KindFields, KindSchema, RecordValueType } from './kind-schema'

/** A field as the table of kinds keeps it. The kinds nested in it are kept apart, as edges. */
export interface StoredKindField {
  readonly name: string
  readonly type: string
  /**
   * Only its truthiness counts, as with `nullable`, `open` and `hasKinds`: a stored null or false
   * is the same as nothing.
   */
  readonly required?: unknown
  readonly nullable?: unknown
  readonly open?: unknown
  /** Set when a union has kinds among its members. */
  readonly hasKinds?: unknown
  readonly description?: string
  readonly default?: unknown
  readonly min?: number
  readonly max?: number
  readonly step?: number
  /**
   * The allowed strings of an `enum` or `string[]`, but the name of one value type for a `record`.
   */
  readonly values?: readonly string[] | RecordValueType
  readonly scalars?: readonly ScalarType[]
  readonly fields?: readonly StoredKindField[]
}

/** Says that the field at the path holds values of another kind. */
export interface KindFieldEdge {
  /** The names from the outermost field to this one, joined by dots. */
  readonly fieldPath: string
  readonly childKind: string
  readonly position?: number | null
}

/** A stored list of fields contradicts itself or its edges. */
export class KindStorageError extends Error {
  override readonly name = 'KindStorageError'
}

/**
 * Marks a lone element as the form of the kind's whole value, not as a field in it.
 */
const ROOT = '__root'

type KindsAt = (path: string) => readonly string[]

export function storedFieldsToKindSchema(
  kind: string,
  { data, edges }: { readonly data: readonly StoredKindField[]; readonly edges: readonly KindFieldEdge[] },
): KindSchema {
  const edgesByPath = Map.groupBy(edges, ({ fieldPath }) => fieldPath)
  // A position that is null or absent counts as 0. The sort is stable, so edges with equal
  // positions keep the order they came in. A path without edges gives an empty list, and the
  // caller decides whether that is an error.
  const kindsAt: KindsAt = (path) =>
    (edgesByPath.get(path) ?? [])
      .toSorted((one, other) => (one.position ?? 0) - (other.position ?? 0))
      .map(({ childKind }) => childKind)

  const [first] = data
  if (first?.name === ROOT) {
    if (data.length > 1) {
      throw new KindStorageError(
        `kind "${kind}": a "${ROOT}" element must be the only data element (found ${data.length}).`,
      )
    }
    // Edges of the root form are looked up under the path `__root` itself.
    const root = kindField(first, ROOT, kindsAt)
    return { kind, fields: {}, ...(root && { root }) }
  }
  if (data.some(({ name }) => name === ROOT)) {
    throw new KindStorageError(`kind "${kind}": "${ROOT}" must be the first and only data element.`)
  }
  return { kind, fields: kindFields(data, '', kindsAt) }
}

function kindFields(data: readonly StoredKindField[], parentPath: string, kindsAt: KindsAt): KindFields {
  return Object.fromEntries(
    data.flatMap((stored) => {
      // `parentPath` already ends in a dot or is blank, so `b` inside `a` is looked up at `a.b`,
      // while the result keeps the plain name `b`.
      const field = kindField(stored, parentPath + stored.name, kindsAt)
      return field ? [[stored.name, field]] : []
    }),
  )
}

/** Nothing for a type that this copy doesn't know. */
function kindField(stored: StoredKindField, path: string, kindsAt: KindsAt): KindField | undefined {
  // Flags are written only when they are set. A stored default of null is kept, since only
  // undefined counts as absent.
  const form = formOf(stored, path, kindsAt)
  return (
    form && {
      ...form,
      ...(stored.required ? { required: true } : {}),
      ...(stored.nullable ? { nullable: true } : {}),
      ...present(stored, ['description', 'default'], (value) => value !== undefined),
    }
  )
}

function formOf(stored: StoredKindField, path: string, kindsAt: KindsAt): FieldForm | undefined {
  const { type } = stored
  const open = stored.open ? { open: true as const } : {}
  switch (type) {
    case 'string':
    case 'boolean':
    case 'number[]':
    case 'boolean[]':
    case 'json':
    case 'json[]':
      return { type }
    case 'number':
      return { type, ...present(stored, ['min', 'max', 'step'], (value) => typeof value === 'number') }
    case 'string[]':
      // Without a list any strings are allowed, so null is no error here, whereas an `enum`
      // without a list throws.
      return { type, ...(stored.values != null && { values: listOf<string>(stored, 'values', path) }), ...open }
    case 'enum':
      return { type, values: listOf(stored, 'values', path), ...open }
    case 'record':
      return { type, values: stored.values as RecordValueType }
    case 'union[]':
      return { type, scalars: listOf(stored, 'scalars', path) }
    case 'union':
      return { type, scalars: listOf(stored, 'scalars', path), ...unionKinds(stored, path, kindsAt(path)) }
    case 'object': {
      const [kind, ...more] = kindsAt(path)
      if (kind === undefined || more.length > 0) {
        throw new KindStorageError(`object field "${path}" must have exactly one edge, found ${kindsAt(path).length}.`)
      }
      return { type, kind }
    }
    case 'array': {
      const itemKinds = kindsAt(path)
      if (itemKinds.length === 0) throw new KindStorageError(`array field "${path}" must have at least one edge.`)
      return { type, itemKinds }
    }
    case 'inline_object':
      return { type, fields: kindFields(listOf(stored, 'fields', path), `${path}.`, kindsAt), ...open }
    default:
      return undefined
  }
}

function unionKinds(
  { hasKinds }: StoredKindField,
  path: string,
  kinds: readonly string[],
): { kinds?: readonly string[] } {
  // The flag and the edges are stored apart, so each is checked against the other. A union without
  // kinds gets no `kinds` member at all.
  if (hasKinds && kinds.length === 0) {
    throw new KindStorageError(`union field "${path}" declares kind members (hasKinds) but has no edges.`)
  }
  if (!hasKinds && kinds.length > 0) {
    throw new KindStorageError(`union field "${path}" has ${kinds.length} edge(s) but does not declare hasKinds.`)
  }
  return hasKinds ? { kinds } : {}
}

function listOf<Item>(stored: StoredKindField, key: 'values' | 'scalars' | 'fields', path: string): Item[] {
  const list: unknown = stored[key]
  if (!Array.isArray(list)) throw new KindStorageError(`${stored.type} field "${path}" has no list of ${key}.`)
  // The copy keeps later changes to the schema's list out of the stored one.
  return [...list]
}

/** The members among these that the field really has. */
function present<Key extends keyof StoredKindField>(
  stored: StoredKindField,
  keys: readonly Key[],
  isThere: (value: unknown) => boolean,
): { readonly [K in Key]?: NonNullable<StoredKindField[K]> } {
  return Object.fromEntries(keys.filter((key) => isThere(stored[key])).map((key) => [key, stored[key]])) as object
}
