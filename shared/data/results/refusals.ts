// Refusals that callers tell apart, and what they say in their detail.
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { numberOr, recordOf } from '../stored-values'
import type { RecordsError, RecordValues } from '../types'

type Refusal = { readonly code?: string; readonly detail?: unknown } | null | undefined

/** The store's response has another form than this copy of the application knows. */
export const unreadableResponse = (where: string): RecordsError => ({
  code: 'not_supported',
  message: "This couldn't be read. Try again.",
  diagnostic: `The record store responded to ${where} in a form that is not known here, so nothing was assumed.`,
})

export const ARCHIVED_RECORD_SENTENCE = 'This record is archived.'

export const isArchivedRecordRefusal = (error: Refusal) =>
  error?.code === 'not_found' && fieldOf(error.detail, 'archived') === true

/** The id of the archived organization that the refusal names. */
export const archivedOrganizationOf = (error: Refusal) =>
  textFieldOf(error?.detail, 'archived_organization_id') || undefined

export interface StaleWriteFacts {
  /** What the other writer left in the fields that this write wanted to change. */
  readonly contested_fields: RecordValues
  readonly current_version: number
}

/** What the other writer changed. Returns nothing unless the error is a stale write of this very record. */
export function staleWriteFacts(error: Refusal, recordId: string): StaleWriteFacts | undefined {
  const { record_id, current_version, contested_fields } = recordOf(error?.detail)
  const version = numberOr(current_version, undefined)
  if (error?.code !== 'stale_write' || record_id !== recordId || version === undefined) return undefined
  return { contested_fields: recordOf(contested_fields), current_version: version }
}

export const saysViewIsGone = (error: Refusal) => fieldOf(error?.detail, 'view_gone') === true

export const namesUnknownField = (error: Refusal) => fieldOf(error?.detail, 'unknown_field') !== undefined
