import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createListeners } from '@quendal/kit/listeners'
import { readHostCapability } from '@quendal/rich-content/store'

/** Whom the page's session has named last. Nothing until it changes hands; then the host knows whose it is. */
let told: string | null | undefined
let requests = new AbortController()
const listeners = createListeners('[rich-content] a reader of block state threw')

// Told before any request goes out with the next person's token.
onPersonChange((userId) => {
  told = userId
  requests.abort()
  requests = new AbortController()
  listeners.tell()
})

/** Whose states these are. */
export function currentPerson(): string {
  const id = told === undefined ? readHostCapability('kindViewer')?.actorId() : told
  return id ?? ''
}

export function subscribePerson(listener: () => void): () => void {
  const stops = [listeners.subscribe(listener), readHostCapability('kindViewer')?.subscribe?.(listener)]
  return () => {
    for (const stop of stops) stop?.()
  }
}

/** Ends the requests that were made for the person of the moment, when another one comes. */
export const signalOfPerson = (): AbortSignal => requests.signal
