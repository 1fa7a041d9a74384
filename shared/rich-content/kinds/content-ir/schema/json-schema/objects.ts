/*
 * Converts an object node into a reference to a kind, an inline object or a record. Declared
 * properties decide first: without them the additionalProperties alone choose the form, and with
 * them a declared kind wins over the fields. A record can hold only scalars or json as values, so
 * richer value schemas widen to json.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { KindField, RecordValueType } from '../kind-schema'
import type { Conversion, Place } from './conversion'
import { declaredKind, isScalar, isTypeless, type SchemaNode, typeOf } from './nodes'

/** An object: a value of a kind, one with fields of its own, or one with free keys. */
export function objectField(conversion: Conversion, node: SchemaNode, { path }: Place): KindField {
  const { properties, additionalProperties: others } = node
  if (!isRecord(properties)) return freeObject(conversion, others, path)

  const kind = declaredKind(node)
  if (kind !== undefined) {
    conversion.addKind(kind, node, path)
    return { type: 'object', kind }
  }
  const fields = conversion.fields(node, path)
  // A typeless schema such as `{}` restricts nothing, so it only opens the object and brings no
  // warning.
  const areOthersTyped = isRecord(others) && !isTypeless(others)
  // Reached only when the tag names no kind. If no other field is left, additionalProperties of `{
  // type: 'number' }` give a record of numbers.
  if (areOthersTyped && Object.keys(fields).length === 0 && Object.hasOwn(properties, KIND_KEY)) {
    return { type: 'record', values: recordValue(others) ?? 'json' }
  }
  if (areOthersTyped) {
    const message =
      'Typed additionalProperties alongside declared properties is not representable — treated as an OPEN object (extra values unconstrained).'
    conversion.tell('warning', path, message)
  }
  const isOpen = others === true || isRecord(others)
  return { type: 'inline_object', fields, ...(isOpen && { open: true }) }
}

function freeObject(conversion: Conversion, others: unknown, path: string): KindField {
  if (others === undefined) {
    conversion.tell('info', path, `Bare object schema at "${path}" — record of any JSON values.`)
    return { type: 'record', values: 'json' }
  }
  if (others === true) return { type: 'record', values: 'json' }
  // With `additionalProperties: false` and no properties no key is allowed, hence a closed object
  // without fields.
  if (!isRecord(others)) return { type: 'inline_object', fields: {} }
  if (isTypeless(others)) return { type: 'record', values: 'json' }
  // `{ type: 'integer' }` gives number, while `{ type: 'object' }` gives undefined and so the
  // warning and json.
  const values = recordValue(others)
  if (!values) {
    const message = `Record value schema at "${path}" is not scalar — widened to record of any JSON values.`
    conversion.tell('warning', path, message)
  }
  return { type: 'record', values: values ?? 'json' }
}

function recordValue(node: SchemaNode): RecordValueType | undefined {
  const { type } = typeOf(node)
  return isScalar(type) ? type : undefined
}
