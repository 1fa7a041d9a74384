import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { KindFields, KindSchema } from '../kind-schema'
import { Conversion, type ConversionProblem } from './conversion'
import { nodeField } from './node-rule'
import { isTypeless, type SchemaNode, textsIn } from './nodes'

export type { ConversionProblem }

export interface ConvertedSchema {
  /** Nothing when the schema could not be converted; the problems then tell why. */
  readonly schema: KindSchema | null
  /** The kinds that the schema defines on its way, by their slugs. */
  readonly children: Readonly<Record<string, KindSchema>>
  readonly problems: readonly ConversionProblem[]
}

/** What each kind has whose values are changes of records. */
const RECORD_COLUMNS: KindFields = {
  _replaces: { type: 'string', nullable: true },
  _new: { type: 'boolean', nullable: true },
  _record_id: { type: 'string', nullable: true },
  _records: { type: 'json[]', nullable: true },
}

/** The fields of a kind, as its JSON Schema has them. */
export function convertEmittedJsonSchema(
  kind: string,
  emitted: unknown,
  { disposition }: { readonly disposition?: string } = {},
): ConvertedSchema {
  if (emitted == null) return { schema: null, children: {}, problems: [] }
  const root = openWrapper(emitted) ?? emitted
  if (!isRecord(root)) {
    const message = `Kind "${kind}": emitted_json_schema is not a JSON object.`
    return { schema: null, children: {}, problems: [{ severity: 'error', path: '', message }] }
  }
  const conversion = new Conversion(kind, root, nodeField)
  const schema = convertRoot(conversion, kind, root)
  const children = [...conversion.kinds].flatMap(([slug, child]) => (child && slug !== kind ? [[slug, child]] : []))
  return {
    schema: schema && disposition === 'record' ? withRecordColumns(schema) : schema,
    children: Object.fromEntries(children),
    problems: conversion.problems,
  }
}

/** The schema inside the forms in which models are given it; nothing when there is none. */
function openWrapper(emitted: unknown): SchemaNode | undefined {
  let value = emitted
  while (isRecord(value) && isRecord(value.json_schema)) value = value.json_schema
  if (!isRecord(value)) return undefined
  if (isRecord(value.schema) && typeof value.name === 'string') return value.schema
  const { type, properties, items } = value
  const isSchema = typeof type === 'string' || Array.isArray(type) || properties !== undefined || items !== undefined
  return isSchema ? value : undefined
}

function convertRoot(conversion: Conversion, kind: string, root: SchemaNode): KindSchema | null {
  const { properties, additionalProperties: others } = root
  const isOpen = others === true || (isRecord(others) && isTypeless(others))
  if (isRecord(properties) && !isOpen) {
    conversion.addKind(kind, root, '')
    if (!Object.hasOwn(properties, KIND_KEY) && !textsIn(root.required).includes(KIND_KEY)) {
      const message = `Root object needs __kind:"${kind}" at runtime (OPTION 1: server injects, OPTION 2: use agent schema with __kind).`
      conversion.tell('warning', '', message)
    }
    return conversion.kinds.get(kind) ?? null
  }
  const field = conversion.field(root, { path: '$root', name: '$root' })
  if (field) return conversion.kinds.get(kind) ?? { kind, fields: {}, root: field }
  const message =
    'Root schema could not be converted (see problems above) — expected an object with properties, a scalar/array/json root, or an open object.'
  conversion.tell('error', '', message)
  return null
}

/** Columns that the schema has itself stay as they are. */
function withRecordColumns(schema: KindSchema): KindSchema {
  const { fields, root } = schema
  return root ? schema : { ...schema, fields: { ...fields, ...RECORD_COLUMNS, ...fields } }
}
