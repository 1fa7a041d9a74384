// Everything that the page has not stored yet. While there is anything, leaving the page asks first.

import { globalSlot } from '@quendal/kit/global-slot'
import { nap } from '@quendal/kit/nap'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import { subscribePerson } from './person'

export interface BlockWriter {
  /** It has changes that are not stored. */
  pending(): boolean
  flush(): Promise<void>
}

export interface PendingBlockWrites {
  readonly writers: Set<BlockWriter>
  has(): boolean
  /** Answers whether all writers came to an end within the time. */
  flush(timeoutMs: number): Promise<boolean>
}

export const pendingBlockWrites = () =>
  globalSlot('quendal.rich-content.pending-block-writes', (): PendingBlockWrites => {
    const writers = new Set<BlockWriter>()
    const pending = () => [...writers].filter((writer) => writer.pending())
    return {
      writers,
      has: () => pending().length > 0,
      async flush(timeoutMs) {
        const all = Promise.allSettled(pending().map((writer) => writer.flush())).then(() => true)
        return Promise.race([all, nap(timeoutMs).then(() => false)])
      },
    }
  })

let stopWatching: (() => void) | undefined

function writeAll(): void {
  for (const writer of [...pendingBlockWrites().writers]) void writer.flush()
}

/** The moments at which a write may succeed that failed before, and the last one before the page goes. */
function watchPage(): () => void {
  const whenVisible = () => document.visibilityState === 'visible' && writeAll()
  // Another window of the person reads what is stored when it gets the focus, and begins with that.
  const events = ['online', 'focus', 'blur', 'beforeunload', 'pagehide']
  for (const type of events) window.addEventListener(type, writeAll)
  document.addEventListener('visibilitychange', whenVisible)
  const unsubscribe = subscribePerson(writeAll)
  return () => {
    for (const type of events) window.removeEventListener(type, writeAll)
    document.removeEventListener('visibilitychange', whenVisible)
    unsubscribe()
  }
}

export function addWriter(writer: BlockWriter): void {
  const { writers } = pendingBlockWrites()
  // A window that is closed right after a tick waits until it is saved, which takes a moment.
  noteUnsaved(writer, true)
  writers.add(writer)
  stopWatching ??= watchPage()
}

export function removeWriter(writer: BlockWriter): void {
  const { writers } = pendingBlockWrites()
  writers.delete(writer)
  noteUnsaved(writer, false)
  if (writers.size > 0) return
  stopWatching?.()
  stopWatching = undefined
}
