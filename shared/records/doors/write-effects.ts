/*
 * Turns the arguments of a door call into change announcements, one per record id read from them.
 * For migrate_merge these come from both p_winner_id and p_loser_id; a door outside the table has
 * no argument names to read.
 */
import { textsOf } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { announceRecordChanged } from '../signals'
import type { DoorArguments } from './data-source'

/** The arguments that name the records which a door changes. */
const CHANGED_RECORDS: Record<string, readonly string[]> = {
  record_update: ['p_record_id'],
  record_update_adding_choices: ['p_record_id'],
  record_delete: ['p_record_id'],
  record_restore: ['p_record_id'],
  migrate_merge: ['p_winner_id', 'p_loser_id'],
}

export function announceWriteEffects(door: string, args: DoorArguments): void {
  const ids = ownValue(CHANGED_RECORDS, door)?.map((name) => args[name])
  for (const id of textsOf(ids)) announceRecordChanged(id)
}
