import { distinctIds, recordsOf, type Stored } from '@quendal/data/stored-values'
import type { RecordValues } from '@quendal/data/types'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import type { DoorArguments } from '../../doors'
import { announceRecordChanged } from '../../signals'
import type { ClientCore } from '../core'
import type { OfTable } from '../inputs'
import type { OfRecord } from '../reads/record'

type Stamp = (values: RecordValues) => RecordValues

/**
 * Makes a write with a new op id, which is sent with the request and stored in every row that it writes. A page that is
 * closed meanwhile takes its request along, so it asks first.
 */
async function write<Data>(core: ClientCore, door: string, where: string, argsOf: (stamp: Stamp) => DoorArguments) {
  const opId = core.mintOpId()
  const args = argsOf((values) => ({ ...values, _op_id: opId }))
  noteUnsaved(args, true)
  try {
    return await core.ask<Data>(door, args, where, { opId })
  } finally {
    noteUnsaved(args, false)
  }
}

export interface WrittenRecord {
  readonly id: string
  /** The next edit of this record sends it as `expectedVersion`. */
  readonly version: number
}

/** Returns the new record's id. */
export const recordWrite = (core: ClientCore, { table_id, data }: OfTable & { readonly data: RecordValues }) =>
  write<string>(core, 'record_write', 'recordWrite', (stamp) => ({ p_table_id: table_id, p_data: stamp(data) }))

/** Writes either all rows or none. Returns the new ids. */
export const recordWriteMany = (core: ClientCore, input: OfTable & { readonly rows: readonly RecordValues[] }) =>
  write<string[]>(core, 'record_write_many', 'recordWriteMany', (stamp) => ({
    p_table_id: input.table_id,
    p_rows: input.rows.map(stamp),
  }))

interface RecordUpdate extends OfRecord {
  /** Null empties a field. */
  readonly patch: RecordValues
  /** The write is refused as `stale_write` when the record has another version by now. */
  readonly expectedVersion?: number | null
}

const updateArguments = ({ record_id, patch, expectedVersion }: RecordUpdate, stamp: Stamp) => ({
  p_record_id: record_id,
  p_patch: stamp(patch),
  p_expected_version: expectedVersion ?? null,
})

export const recordUpdate = (core: ClientCore, update: RecordUpdate) =>
  write<WrittenRecord>(core, 'record_update', 'recordUpdate', (stamp) => updateArguments(update, stamp))

/** `add` holds the new choices' words by field key. */
export const recordUpdateAddingChoices = (
  core: ClientCore,
  update: RecordUpdate & { readonly add: Readonly<Record<string, readonly string[]>> },
) =>
  write<WrittenRecord>(core, 'record_update_adding_choices', 'recordUpdateAddingChoices', (stamp) => ({
    ...updateArguments(update, stamp),
    p_add: update.add,
  }))

/** Archives a record. When that record is a table, its records are archived with it. */
export const recordDelete = (core: ClientCore, { record_id }: OfRecord) =>
  write<WrittenRecord>(core, 'record_delete', 'recordDelete', () => ({ p_record_id: record_id }))

export const recordRestore = (core: ClientCore, { record_id }: OfRecord) =>
  write<WrittenRecord>(core, 'record_restore', 'recordRestore', () => ({ p_record_id: record_id }))

export const migrateMerge = (
  core: ClientCore,
  merge: { readonly winner_id: string; readonly loser_id: string; readonly note?: string | null },
) =>
  write<WrittenRecord>(core, 'migrate_merge', 'migrateMerge', () => ({
    p_winner_id: merge.winner_id,
    p_loser_id: merge.loser_id,
    p_note: merge.note || null,
  }))

export type RecordChange =
  | { readonly op: 'insert'; readonly data: RecordValues }
  | (OfRecord & { readonly op: 'update'; readonly patch: RecordValues; readonly expected_version?: number | null })
  | (OfRecord & { readonly op?: 'archive' })

function storedChangeOf(change: RecordChange, stamp: Stamp): Stored {
  if (change.op === 'insert') return { op: 'insert', data: stamp(change.data) }
  if (change.op !== 'update') return { op: 'archive', record_id: change.record_id }
  const { record_id, patch, expected_version = null } = change
  return { op: 'update', record_id, patch: stamp(patch), ...(expected_version !== null && { expected_version }) }
}

/** Makes either all changes or none. */
export async function recordChangeMany(
  core: ClientCore,
  input: OfTable & { readonly changes: readonly RecordChange[] },
) {
  const result = await write<WrittenRecord[]>(core, 'record_change_many', 'recordChangeMany', (stamp) => ({
    p_table_id: input.table_id,
    p_changes: input.changes.map((change) => storedChangeOf(change, stamp)),
  }))
  if (result.ok) for (const id of distinctIds(recordsOf(result.data).map(({ id }) => id))) announceRecordChanged(id)
  return result
}

interface RecordGraph extends OfTable {
  readonly parent: RecordValues
  /** `role` is the key of the parent's relation field that holds the child. */
  readonly children?: readonly {
    readonly data: RecordValues
    readonly role: string
    readonly table_id?: string
    readonly position?: number
  }[]
  readonly edges?: readonly Stored[]
}

export const recordWriteGraph = (core: ClientCore, { table_id, parent, children = [], edges = [] }: RecordGraph) =>
  write<{ id: string; children: string[] }>(core, 'record_write_graph', 'recordWriteGraph', (stamp) => ({
    p_table_id: table_id,
    p_parent: stamp(parent),
    p_edges: edges,
    p_children: children.map(({ data, role, table_id, position }) => ({
      data: stamp(data),
      role,
      ...(table_id && { table_id }),
      ...(typeof position === 'number' && { position }),
    })),
  }))
