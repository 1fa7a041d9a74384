import { isRecord } from '@quendal/kit/unknown-value'
import {
  convertEmittedJsonSchema,
  type KindFieldEdge,
  type KindSchema,
  type StoredKindField,
  storedFieldsToKindSchema,
} from '../schema'
import { KindTablesError } from './errors'
import { reportConversionErrors, reportSchemaless } from './reports'

/** The families of kinds that are made from the contract of an action, a tool, a workflow or an agent. */
export const GENERATED_CONTRACT_FAMILY_VALUES = ['action_io', 'tool_io', 'workflow_io', 'agent_io'] as const

const isStoredField = (field: unknown): field is StoredKindField =>
  isRecord(field) && typeof field.name === 'string' && typeof field.type === 'string'

function storedFieldsOf(kind: string, data: unknown): readonly StoredKindField[] {
  if (data == null) return []
  if (!Array.isArray(data)) throw new KindTablesError(`kind "${kind}": data must be a JSON array.`)
  if (!data.every(isStoredField)) {
    throw new KindTablesError(`kind "${kind}": each data element needs string "name" and "type".`)
  }
  return data
}

/** The fields of a kind: from its JSON Schema, else from the older list of fields. It throws for a malformed list. */
export function deriveKindSchema(
  kind: string,
  emitted: unknown,
  data: unknown,
  edges: readonly KindFieldEdge[],
): KindSchema {
  if (emitted != null) {
    const { schema, problems } = convertEmittedJsonSchema(kind, emitted)
    reportConversionErrors(kind, problems)
    if (schema) return schema
  }
  if (data != null) reportSchemaless(kind)
  return storedFieldsToKindSchema(kind, { data: storedFieldsOf(kind, data), edges })
}

const textIn = (metadata: unknown, name: string): string | null => {
  const text = isRecord(metadata) && Object.hasOwn(metadata, name) ? metadata[name] : undefined
  return typeof text === 'string' && text !== '' ? text : null
}

export const kindFamilyFromMetadata = (metadata: unknown): string | null => textIn(metadata, 'family')
export const kindLoadingComponentFromMetadata = (metadata: unknown): string | null =>
  textIn(metadata, 'loading_component')
export const kindPresentationFromMetadata = (metadata: unknown): unknown =>
  isRecord(metadata) && Object.hasOwn(metadata, 'presentation') ? metadata.presentation : null
