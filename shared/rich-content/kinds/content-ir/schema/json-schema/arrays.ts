/*
 * Converts the `items` of an array schema into a list field. The items are sorted by form:
 * references, typeless items, variants, scalars and objects, and a reference to a definition
 * without a kind comes back through the same sorting with its content merged in. Kinds met on the
 * way are registered on the shared `Conversion`, and the field holds just their slugs. Where no
 * field fits, a problem is told and undefined is returned, which lets the caller choose the
 * fallback.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import type { KindField } from '../kind-schema'
import type { Conversion, Place } from './conversion'
import { declaredKind, isScalar, isTypeless, type SchemaNode, textsIn, typeOf, variantsOf } from './nodes'

/** A list, by the schema of its items. */
export function arrayField(conversion: Conversion, node: SchemaNode, place: Place): KindField | undefined {
  // `tell` returns undefined, so one statement both reports and gives up. For a property, the
  // conversion then lowers the error to a warning and carries the field as `json`; at the root it
  // stays an error.
  if (node.items === undefined) return conversion.tell('error', place.path, 'Array field is missing items schema.')
  // Of a tuple, the first schema speaks for the whole list: `[{ type: 'string' }, { type: 'number'
  // }]` gives `string[]`. An empty tuple has no first schema and ends in the error below.
  const items: unknown = Array.isArray(node.items) ? node.items[0] : node.items
  if (!isRecord(items)) return conversion.tell('error', place.path, 'Array items schema must be an object.')
  return itemsField(conversion, items, place)
}

function itemsField(conversion: Conversion, items: SchemaNode, place: Place): KindField | undefined {
  const path = `${place.path}[]`
  // Passes `place` and not `path`, because `referredItems` adds the `[]` itself; otherwise `x`
  // would be reported as `x[][]`.
  if (typeof items.$ref === 'string') return referredItems(conversion, items, items.$ref, place)
  if (isTypeless(items)) return { type: 'json[]' }
  const variants = variantsOf(items)
  if (variants) return itemVariants(conversion, variants, path)

  const { type } = typeOf(items)
  if (type === 'string') {
    return { type: 'string[]', ...(Array.isArray(items.enum) && { values: textsIn(items.enum) }) }
  }
  if (type === 'number' || type === 'boolean') return { type: `${type}[]` }
  if (type !== 'object' || !isRecord(items.properties)) {
    return conversion.tell('error', path, `Unsupported array items type "${type ?? 'unknown'}".`)
  }
  const kind = declaredKind(items)
  if (kind !== undefined) {
    // A slug that is already registered keeps its first fields. That also lets a kind list itself,
    // since its slug is entered before its fields are built.
    conversion.addKind(kind, items, path)
    return { type: 'array', itemKinds: [kind] }
  }
  const message = `Array "${place.name}" holds objects with no declared kind — kept as JSON. To type its items, design an item kind and declare it on the items.`
  conversion.tell('warning', path, message)
  // Returning undefined here would turn the whole property into `json`; this way it is still known
  // to be a list.
  return { type: 'json[]' }
}

function referredItems(conversion: Conversion, items: SchemaNode, ref: string, place: Place): KindField | undefined {
  const path = `${place.path}[]`
  const reference = conversion.resolve(ref)
  if (!reference) return conversion.tell('error', path, `Unresolvable $ref in array items ("${ref}").`)
  if (reference.kind !== undefined) {
    conversion.addKind(reference.kind, reference.node, path)
    return { type: 'array', itemKinds: [reference.kind] }
  }
  const inlined = conversion.inlined(reference, items, (merged) => itemsField(conversion, merged, place))
  // The result comes wrapped, so a definition that holds itself (no wrapper, hence `json[]`) is
  // told apart from one whose items gave no field (a wrapper around undefined).
  return inlined ? inlined.result : { type: 'json[]' }
}

function itemVariants(conversion: Conversion, variants: readonly unknown[], path: string): KindField | undefined {
  const types = variants.map((variant) => (isRecord(variant) ? plainType(variant) : undefined))
  const enums = variants.map((variant) => (isRecord(variant) ? variant.enum : undefined))
  const hasEnum = enums.some(Array.isArray)
  // `[{ enum: ['a'] }, { type: 'string' }]` gives the values `['a']` with `open`, because one
  // variant takes any text. Without a free variant the list stays closed.
  if (hasEnum && types.every((type) => type === 'string')) {
    const values = [...new Set(enums.flatMap(textsIn))]
    return { type: 'string[]', values, ...(!enums.every(Array.isArray) && { open: true }) }
  }
  if (!hasEnum && types.every(isScalar)) return { type: 'union[]', scalars: [...new Set(types)] }

  const itemKinds = new Set<string>()
  // One variant without a kind voids the whole list, and the set keeps a kind that is named twice
  // from being listed twice.
  for (const variant of variants) {
    const kind = itemKind(conversion, variant, path)
    if (kind === undefined) return undefined
    itemKinds.add(kind)
  }
  return { type: 'array', itemKinds: [...itemKinds] }
}

/** The one type of a node that takes no null and refers to nothing. */
function plainType(node: SchemaNode): string | undefined {
  const { type, members, nullable } = typeOf(node)
  return members.length === 1 && !nullable && node.$ref === undefined ? type : undefined
}

function itemKind(conversion: Conversion, variant: unknown, path: string): string | undefined {
  const ref = isRecord(variant) ? variant.$ref : undefined
  if (typeof ref === 'string') {
    const reference = conversion.resolve(ref)
    if (!reference) return conversion.tell('error', path, `Unresolvable $ref in array items anyOf ("${ref}").`)
    // Unlike a direct reference in `items`, a variant is not inlined: `itemKinds` can hold slugs
    // and nothing else.
    if (reference.kind === undefined) {
      const message = `Array items anyOf $ref "${ref}" names a def that declares no __kind — a def name is not a registered kind; declare a registered kind on it.`
      return conversion.tell('error', path, message)
    }
    conversion.addKind(reference.kind, reference.node, path)
    return reference.kind
  }
  if (!isRecord(variant) || !isRecord(variant.properties)) {
    const message = 'Array items anyOf/oneOf variants must be inline objects declaring __kind, or $refs to defs.'
    return conversion.tell('error', path, message)
  }
  const kind = declaredKind(variant)
  if (kind === undefined) {
    const message = 'Array items anyOf/oneOf variant is missing a __kind const/enum declaration.'
    return conversion.tell('error', path, message)
  }
  // The kind in the path, as in `x[]<task>`, tells apart problems from different inline variants
  // of one list.
  conversion.addKind(kind, variant, `${path}<${kind}>`)
  return kind
}
