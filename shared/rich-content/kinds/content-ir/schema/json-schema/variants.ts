/*
 * Reduces the variants of an anyOf or oneOf to a single field. They are first sorted into one
 * shared record of groups, adding kinds to the conversion on the way, and the field is then chosen
 * by which groups are filled. The choice runs from the exact forms to the wide ones: an enum, a
 * lone object, a lone kind or scalar, a union, and json at the end. The order of these steps
 * matters, because a mixed enum adds string to the scalars that later steps read.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import type { ScalarType } from '../../field-types'
import type { KindField } from '../kind-schema'
import type { Conversion, Place } from './conversion'
import { declaredKind, isScalar, type SchemaNode, textsIn, typeOf } from './nodes'

/** The variants by what they are. */
interface Sorted {
  nullable: boolean
  /**
   * One such variant fails the whole field, but the others are still sorted, so their messages are
   * told as well.
   */
  hasUnsupported: boolean
  readonly enumValues: Set<string>
  /**
   * Being a set, it makes two string variants count as one, which then gives a plain string field
   * and no union.
   */
  readonly scalars: Set<ScalarType>
  /** Objects that name no kind. */
  readonly objects: SchemaNode[]
  readonly kinds: Set<string>
}

/** A value that may have one of several forms. */
export function variantsField(
  conversion: Conversion,
  variants: readonly unknown[],
  place: Place,
): KindField | undefined {
  const { path } = place
  const sorted = sortVariants(conversion, variants, path)
  const { enumValues, scalars, objects } = sorted
  const kinds = [...sorted.kinds]
  const nullable = sorted.nullable ? { nullable: true as const } : {}
  if (sorted.hasUnsupported) {
    return conversion.tell('error', path, 'anyOf/oneOf with unsupported variants cannot be converted automatically.')
  }
  // True without any scalars too, so an enum alone passes. With a plain string beside it the enum
  // becomes open: `{ enum: ['a'] }` and `{ type: 'string' }` give the values `['a']` with open
  // set.
  const isTextOnly = [...scalars].every((scalar) => scalar === 'string')
  if (enumValues.size > 0 && objects.length === 0 && kinds.length === 0 && isTextOnly) {
    return { type: 'enum', values: [...enumValues], ...(scalars.size > 0 && { open: true }), ...nullable }
  }
  if (enumValues.size > 0) {
    // The single texts are given up here. `{ enum: ['a'] }` beside a number leaves the scalars
    // number and string, which end as a union below.
    scalars.add('string')
    const message =
      'anyOf/oneOf mixes an enum variant with non-string members — enum widened to string within the union.'
    conversion.tell('warning', path, message)
  }
  const [object, ...moreObjects] = objects
  if (object) {
    // A lone object, with or without null beside it, is converted as if it stood by itself. An
    // undefined result is passed on and not spread into a field.
    if (moreObjects.length === 0 && scalars.size === 0 && kinds.length === 0) {
      const field = conversion.field(object, place)
      return field && { ...field, ...nullable }
    }
    const message =
      'anyOf/oneOf mixing anonymous objects with other variants cannot be converted — declare __kind on each object variant.'
    return conversion.tell('error', path, message)
  }
  const [kind, ...moreKinds] = kinds
  const [scalar, ...moreScalars] = scalars
  if (kind !== undefined && moreKinds.length === 0 && !scalar) return { type: 'object', kind, ...nullable }
  if (scalar && moreScalars.length === 0 && kind === undefined) return { type: scalar, ...nullable }
  if (scalar || kind !== undefined) {
    conversion.tell('warning', path, `Converted anyOf/oneOf to union of: ${[...scalars, ...kinds].join(', ')}.`)
    return { type: 'union', scalars: [...scalars], ...(kinds.length > 0 && { kinds }), ...nullable }
  }
  // Reached when no group was filled, which also happens with an empty list of variants.
  conversion.tell('warning', path, 'anyOf/oneOf carried only null variants — widened to json (any value).')
  return { type: 'json' }
}

function sortVariants(conversion: Conversion, variants: readonly unknown[], path: string): Sorted {
  const sorted: Sorted = {
    nullable: false,
    hasUnsupported: false,
    enumValues: new Set(),
    scalars: new Set(),
    objects: [],
    kinds: new Set(),
  }
  for (const variant of variants) {
    if (!isRecord(variant)) sorted.hasUnsupported = true
    else if (typeof variant.$ref === 'string') sortReference(conversion, variant, variant.$ref, path, sorted)
    else sortVariant(conversion, variant, path, sorted)
  }
  return sorted
}

function sortReference(conversion: Conversion, variant: SchemaNode, ref: string, path: string, sorted: Sorted) {
  const reference = conversion.resolve(ref)
  if (!reference) {
    conversion.tell('error', path, `Unresolvable $ref inside anyOf/oneOf ("${ref}").`)
    sorted.hasUnsupported = true
  } else if (reference.kind === undefined) {
    // The variant is kept with its `$ref`, so a later `conversion.field` call resolves it by the
    // usual rule for references.
    sorted.objects.push(variant)
  } else {
    conversion.addKind(reference.kind, reference.node, path)
    sorted.kinds.add(reference.kind)
  }
}

function sortVariant(conversion: Conversion, variant: SchemaNode, path: string, sorted: Sorted) {
  const { type, nullable } = typeOf(variant)
  if (nullable || type === 'null') sorted.nullable = true
  // Null is a mark on the field and no variant of its own. Without this return it would fall
  // through to the unsupported ones.
  if (type === 'null') return
  // Must precede the scalar test, which would take the node as a plain string and lose its values.
  if (type === 'string' && Array.isArray(variant.enum)) {
    for (const text of textsIn(variant.enum)) sorted.enumValues.add(text)
  } else if (isScalar(type)) {
    sorted.scalars.add(type)
  } else if (type === 'object' && isRecord(variant.properties)) {
    const kind = declaredKind(variant)
    if (kind === undefined) {
      sorted.objects.push(variant)
    } else {
      // The kind is added to the path to tell variants apart: `body` becomes `body<task>`.
      conversion.addKind(kind, variant, `${path}<${kind}>`)
      sorted.kinds.add(kind)
    }
  } else {
    // Arrays, objects without properties and nested anyOf lists end here.
    sorted.hasUnsupported = true
  }
}
