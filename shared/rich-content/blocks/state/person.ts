import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createListeners } from '@quendal/kit/listeners'
import { readHostCapability } from '@quendal/rich-content/store'

/**
 * The person whom the page's session has named last. Missing until the person first changes; until then the host is
 * asked.
 */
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

/** The id of the person whose states are read and written; empty when there is none. */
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
