/*
 * Turns one JSON Schema node into a field of a kind, or into undefined when no field can be made.
 * Control passes through a chain of early returns, so a node with both a reference and a type is
 * read by its reference alone. References that name no kind and chosen allOf branches go back
 * through the conversion with the same place, which keeps their messages on the path of the outer
 * node. Known forms without an exact field widen to json, while an unresolvable reference or an
 * unsupported type is told as an error.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import type { KindField } from '../kind-schema'
import { arrayField } from './arrays'
import type { Conversion, NodeRule, Place } from './conversion'
import { isScalar, isTypeless, type NodeType, type SchemaNode, textsIn, typeOf, variantsOf } from './nodes'
import { objectField } from './objects'
import { variantsField } from './variants'

/** The first construct that the node holds decides, in this order. */
export const nodeField: NodeRule = (conversion, node, place) => {
  if (typeof node.$ref === 'string') return referredField(conversion, node, node.$ref, place)
  const variants = variantsOf(node)
  if (variants) return variantsField(conversion, variants, place)
  if (Array.isArray(node.allOf)) {
    conversion.tell('warning', place.path, 'allOf merged using first object branch only.')
    const branch = firstObjectBranch(node.allOf)
    // When no branch has properties, the node itself is read on. `{ type: 'object', allOf: [] }`
    // still becomes an object by its type, but allOf alone counts as telling, gives no type and
    // ends as an error.
    if (branch) return conversion.field(branch, place)
  }
  if (isTypeless(node)) {
    conversion.tell('info', place.path, `Typeless schema at "${place.path || '(root)'}" — any JSON value (json).`)
    return { type: 'json' }
  }
  const nodeType = typeOf(node)
  // Null is not among the members and integer is read as number, so `['integer', 'number',
  // 'null']` has one member and goes on as a nullable number.
  if (nodeType.members.length > 1) return severalTypes(conversion, nodeType, place)
  const field = fieldOfType(conversion, node, nodeType.type, place)
  return field && nodeType.nullable ? { ...field, nullable: true } : field
}

function referredField(conversion: Conversion, node: SchemaNode, ref: string, place: Place): KindField | undefined {
  const { path } = place
  const reference = conversion.resolve(ref)
  if (!reference) {
    const message = `Unresolvable $ref ("${ref}") — only "#", "#/$defs/<name>" and "#/definitions/<name>" are supported.`
    return conversion.tell('error', path, message)
  }
  // A node with a kind is not copied into the field. The kind is added to the conversion and the
  // field keeps only its name.
  if (reference.kind !== undefined) {
    conversion.addKind(reference.kind, reference.node, path)
    return { type: 'object', kind: reference.kind }
  }
  const inlined = conversion.inlined(reference, node, (merged) => conversion.field(merged, place))
  // The result comes in a wrapper, so a conversion that gave undefined is told apart from a
  // reference that was not inlined. Only the latter becomes json.
  if (inlined) return inlined.result
  conversion.tell('info', path, `Self-referencing structure "${ref}" — carried as any JSON value (json).`)
  return { type: 'json' }
}

function firstObjectBranch(branches: readonly unknown[]): SchemaNode | undefined {
  if (branches.includes(null)) throw new TypeError('An allOf list of the schema holds null.')
  return branches.filter(isRecord).find(({ properties }) => properties !== undefined)
}

function severalTypes(conversion: Conversion, { members, nullable }: NodeType, { path }: Place): KindField {
  const union = `Union of [${members.join(', ')}] at "${path}"`
  // Must come before the scalar test, since objects and arrays get an info and other inexact
  // unions a warning. `['string', 'number', 'null']` passes both tests and gives a nullable union
  // of the two scalars.
  if (members.includes('object') || members.includes('array')) {
    conversion.tell('info', path, `${union} spans objects/arrays — carried as any JSON value (json).`)
    return { type: 'json' }
  }
  if (members.every(isScalar)) return { type: 'union', scalars: members, ...(nullable && { nullable: true }) }
  const message = `${union} has no exact field type — carried as any JSON value (json) rather than narrowed to "${members[0]}".`
  conversion.tell('warning', path, message)
  return { type: 'json' }
}

function fieldOfType(
  conversion: Conversion,
  node: SchemaNode,
  type: string | undefined,
  place: Place,
): KindField | undefined {
  switch (type) {
    case 'string': {
      if (!Array.isArray(node.enum)) return { type }
      // For `['a', 1]` the values are `['a']`, and one being less than two brings the warning. An
      // enum without a type comes here too, because typeOf reads it as string.
      const values = textsIn(node.enum)
      if (values.length < node.enum.length) {
        conversion.tell('warning', place.path, 'Enum contains non-string values; non-strings dropped.')
      }
      return { type: 'enum', values }
    }
    case 'number':
    case 'boolean':
      return { type }
    case 'array':
      return arrayField(conversion, node, place)
    case 'object':
      return objectField(conversion, node, place)
    default:
      return conversion.tell('error', place.path, `Unsupported or missing JSON Schema type at "${place.path}".`)
  }
}
