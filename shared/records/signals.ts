// How the clients of one page, and those who use them, learn that what they have cached is out of date.
import { globalSlot } from '@quendal/kit/global-slot'

function signal<Told>(name: string) {
  const listeners = () => globalSlot(`quendal.records.${name}`, () => new Set<(told: Told) => void>())
  return {
    listen(listener: (told: Told) => void): () => void {
      listeners().add(listener)
      return () => void listeners().delete(listener)
    },
    tell(told: Told): void {
      for (const listener of [...listeners()]) {
        try {
          listener(told)
        } catch (failure) {
          // The write has succeeded, and a listener must not make it look failed.
          console.error(`[@quendal/records] a ${name} listener threw`, failure)
        }
      }
    },
  }
}

/** Told the id of each record that changed. */
export const { listen: onRecordsChanged, tell: announceRecordChanged } = signal<string>('record-changed')

/** Told a table's id after a write to it, and nothing after a write that may have reached any table. */
export const { listen: onTableChanged, tell: announceTableChanged } = signal<string | undefined>('table-changed')

/** Told when the package clears its caches, as it does after every write. */
export const { listen: onRecordsReset, tell: resetRecords } = signal<void>('reset')
