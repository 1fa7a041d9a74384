// A run whose question was answered goes on under another id, which only whoever has answered gets to know.
import { recordOf } from '@quendal/data/stored-values'
import { pageWindow } from '@quendal/kit/page'
import { type PageStorage, pageStorage, storedJson } from '@quendal/kit/page-storage'
import { parseJson } from '@quendal/kit/parse-json'

/** Its beginning has it go with all else that applets keep, when somebody signs out. */
const KEY = 'quendal.applets.continued-runs'
const MOST = 100

const idsIn = (stored: unknown) => new Map(Object.entries(recordOf(stored)))

/** Told when another window has answered the run's question, which would else stand here for good. */
export function onContinuedElsewhere(requestId: string, listener: () => void): () => void {
  const window = pageWindow()
  function hear(event: Event): void {
    const { key, oldValue, newValue } = event as StorageEvent
    if (key !== KEY) return
    const [before, now] = [oldValue, newValue].map((text) => idsIn(parseJson(text ?? '')).get(requestId))
    if (now !== undefined && now !== before) listener()
  }
  window?.addEventListener('storage', hear)
  return () => window?.removeEventListener('storage', hear)
}

/** Remembers it for a reload and for the other windows. Without that, they would ask the question again. */
export class ContinuedRuns {
  /** By the id that the run has for its applet. */
  readonly #ids = new Map<string, unknown>()

  constructor(private readonly storage: PageStorage | undefined = pageStorage('localStorage')) {}

  idOf(requestId: string): string {
    const id = this.#ids.get(requestId) ?? this.#stored().get(requestId)
    return typeof id === 'string' ? id : requestId
  }

  note(requestId: string, id: string): void {
    this.#ids.set(requestId, id)
    const all = [...this.#stored().set(requestId, id)].slice(-MOST)
    try {
      this.storage?.setItem(KEY, JSON.stringify(Object.fromEntries(all)))
    } catch {
      // The storage is full. This page knows it all the same.
    }
  }

  #stored() {
    return idsIn(storedJson(this.storage, KEY))
  }
}
