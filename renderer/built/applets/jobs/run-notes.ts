import { recordOf } from '@quendal/data/stored-values'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'

const MOST = 100

export const notesIn = (stored: unknown) => new Map(Object.entries(recordOf(stored)))

/** What this page has learned of runs, and the service doesn't tell. It is there for a reload and for the other windows. */
export class RunNotes {
  /** By the id that the run has for its applet. */
  readonly #notes = new Map<string, unknown>()

  constructor(
    /** Where they are stored. Beginning as all else that applets keep, they go when somebody signs out. */
    private readonly key: `quendal.applets.${string}`,
  ) {}

  of(requestId: string): string | undefined {
    const note = this.#notes.get(requestId) ?? this.#stored().get(requestId)
    return typeof note === 'string' ? note : undefined
  }

  note(requestId: string, note: string): void {
    this.#notes.set(requestId, note)
    const all = [...this.#stored().set(requestId, note)].slice(-MOST)
    try {
      pageStorage('localStorage')?.setItem(this.key, JSON.stringify(Object.fromEntries(all)))
    } catch {
      // The storage is full. This page knows it all the same.
    }
  }

  #stored() {
    return notesIn(storedJson(pageStorage('localStorage'), this.key))
  }
}
