import { sha256Of } from '@quendal/kit/sha-256'
import { noteUnsaved } from '@quendal/kit/unsaved-work'

/**
 * Does the work, unless a page of this browser already does work of that name. Such work also ends when its page goes
 * away, so leaving that asks first: the rows that are still to come would be missing, and nobody would be told.
 */
export async function oneAtATime<Answer>(
  name: string,
  work: () => Promise<Answer>,
  busy: () => Answer,
): Promise<Answer> {
  noteUnsaved(work, true)
  try {
    // Only pages with an address of their own have locks.
    const held = await globalThis.navigator?.locks?.query().catch(() => undefined)
    if (!held) return await work()
    // Engines take no name of more than 1024 letters, and some say all that is to be done.
    return await navigator.locks.request(await sha256Of(name), { ifAvailable: true }, (lock) =>
      lock ? work() : busy(),
    )
  } finally {
    noteUnsaved(work, false)
  }
}
