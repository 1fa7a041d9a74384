import { onTestFinished, vi } from 'vitest'
import type { ChangeReceipt } from '../receipts/receipt'
import { listenerState, type ReReadRegistration, registerReRead } from '../registrations'

/** A receipt of a write of its own. Without an id it is of a record of its own too, which no other test has touched. */
export const receiptWith = (fields: Partial<ChangeReceipt> = {}): ChangeReceipt => ({
  record_type: 'task',
  record_id: crypto.randomUUID(),
  scope: { kind: 'organization', id: 'northwind' },
  operation: 'updated',
  write_id: crypto.randomUUID(),
  ...fields,
})

/** A view of tasks for the running test. `read` lists the ids that it read again, and `all` for a whole re-read. */
export function taskView(fields: Partial<ReReadRegistration> = {}) {
  const read: string[] = []
  const edited = new Set<string>()
  const view: ReReadRegistration = {
    recordType: 'task',
    reread: ({ record_id }) => read.push(record_id),
    rereadAll: () => read.push('all'),
    editing: ({ record_id }) => edited.has(record_id),
    ...fields,
  }
  const unregister = registerReRead(view)
  onTestFinished(unregister)
  return { view, read, edited, unregister }
}

/** For `afterEach`. */
export function resetNews(): void {
  Object.assign(listenerState(), { effect: null, fallback: null, marks: [] })
  vi.useRealTimers()
  vi.restoreAllMocks()
}
