// How the clients of one page, and those who use them, learn that what they have cached is out of date. A listener that
// throws doesn't make a write look failed, since that has succeeded.
import { globalSlot } from '@quendal/kit/global-slot'
import { createListeners } from '@quendal/kit/listeners'

const signal = <Told extends readonly unknown[]>(name: string) =>
  globalSlot(`quendal.records.${name}`, () => createListeners<Told>(`[@quendal/records] a ${name} listener threw`))

/** Told the id of each record that changed. */
export const { subscribe: onRecordsChanged, tell: announceRecordChanged } = signal<[id: string]>('record-changed')

/** Told a table's id after a write to it, and nothing after a write that may have reached any table. */
export const { subscribe: onTableChanged, tell: announceTableChanged } = signal<[id?: string]>('table-changed')

/** Told when the package clears its caches, as it does after every write. */
export const { subscribe: onRecordsReset, tell: resetRecords } = signal<[]>('reset')
