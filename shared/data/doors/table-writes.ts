import { type AnyTable, qualified } from './declarations'

export const ANY_TABLE = '*'

export interface TableWriteNotice {
  /** The qualified name of the table written. */
  readonly table: string
  readonly kind: 'insert' | 'remove' | 'archive' | 'restore'
}

type Listener = (notice: TableWriteNotice) => void

const listeners = new Map<string, Set<Listener>>()

/**
 * The listener is told when rows are added to or removed from the table of this qualified name, or `ANY_TABLE`. Returns
 * the function that removes it.
 */
export function onTableWrite(table: string, listener: Listener): () => void {
  const ofTable = listeners.get(table) ?? new Set()
  listeners.set(table, ofTable.add(listener))
  return () => void ofTable.delete(listener)
}

export function announceTableWrite(table: AnyTable, kind: TableWriteNotice['kind']): void {
  const notice = { table: qualified(table), kind }
  for (const key of [notice.table, ANY_TABLE]) {
    for (const listener of [...(listeners.get(key) ?? [])]) {
      try {
        listener(notice)
      } catch (failure) {
        console.error(`[table-writes] a listener on ${key} failed after a ${kind}`, failure)
      }
    }
  }
}
