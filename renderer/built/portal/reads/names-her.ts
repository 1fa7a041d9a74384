import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { isHidden } from '../record-words/details'
import type { PortalMembership, PortalTable } from './membership'
import type { PortalRow } from './portal-doors'

function isOrHolds(value: unknown, recordId: string): boolean {
  if (Array.isArray(value)) return value.some((entry) => isOrHolds(entry, recordId))
  if (isRecord(value)) return isOrHolds(value.id ?? value.record_id ?? value.value, recordId)
  return value === recordId
}

/**
 * Whether the row is theirs. Someone who also works for the organization may read other clients' rows, which are none of
 * their own portal.
 */
export function namesHer(
  { document }: PortalRow,
  { names_via }: Pick<PortalTable, 'names_via'>,
  { client_record_id }: Pick<PortalMembership, 'client_record_id'>,
): boolean {
  // The database withholds the field only in rows that it has found to be theirs.
  if (names_via === null || isHidden(document, names_via)) return true
  return client_record_id !== null && isOrHolds(ownValue(document, names_via), client_record_id)
}
