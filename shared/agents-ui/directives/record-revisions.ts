/*
 * Counts for each record id how often the record may have changed, and wakes the components that
 * watch it. A bump raises the count in a shared slot and then tells every listener, whichever id
 * it watches; React rerenders those whose own count differs.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import { useSyncExternalStore } from 'react'

const revisions = () =>
  globalSlot('quendal.content-ir.record-revisions', () => ({
    counts: new Map<string, number>(),
    listeners: new Set<() => void>(),
  }))

export const recordRevision = (id: string): number => revisions().counts.get(id) ?? 0

const subscribeRecordRevisions = (listener: () => void): (() => void) => listen(revisions().listeners, listener)

/** The record may have changed: whoever shows it reads it again. */
export function bumpRecordRevision(id: string): void {
  // Callers without a record watch the empty id, so its count has to stay at 0.
  if (!id) return
  // The count rises before the listeners are told, because they compare it at once.
  revisions().counts.set(id, recordRevision(id) + 1)
  tellEach(revisions().listeners, '[kind-directives] a listener of a changed record threw', (listener) => listener())
}

/** How often the record may have changed. */
export function useRecordRevision(id: string): number {
  const read = () => recordRevision(id)
  return useSyncExternalStore(subscribeRecordRevisions, read, read)
}
