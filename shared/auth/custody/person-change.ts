// A page can live on while another person takes over its session. Whoever remembers something for the person of a page
// listens here, and forgets it.
import { globalSlot } from '@quendal/kit/global-slot'
import type { SessionCustodyStore } from './store'

/** `userId` is who is signed in from now on; null after a sign-out. */
export type PersonChangeListener = (userId: string | null) => void

interface PagePerson {
  /** Whom the page's clients have named last. Undefined until one of them has named somebody. */
  userId: string | null | undefined
  readonly listeners: Set<PersonChangeListener>
  readonly followed: WeakSet<SessionCustodyStore>
}

const pagePerson = () =>
  globalSlot<PagePerson>('quendal.auth.page-person', () => ({
    userId: undefined,
    listeners: new Set(),
    followed: new WeakSet(),
  }))

/**
 * Tells the listener once of each change of the page's person: another one, a sign-out, and a sign-in after it. That a
 * page learns whose it is at its start is no change. Returns the function that removes the listener.
 *
 * A page learns of a change when it next reads its session, as it does for every request. The listeners are told before
 * that read returns, so nothing that comes of it can meet what they remember.
 */
export function onPersonChange(listener: PersonChangeListener): () => void {
  const { listeners } = pagePerson()
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The same for one object's memory. The object is referred to weakly, so that listening does not keep it alive. */
export function forgetOnPersonChange<Owner extends WeakKey>(owner: Owner, forget: (owner: Owner) => void): void {
  const reference = new WeakRef(owner)
  const stop = onPersonChange(() => {
    const alive = reference.deref()
    if (alive) forget(alive)
    else stop()
  })
}

function setPagePerson(userId: string | null, isFirstRead: boolean): void {
  const page = pagePerson()
  const before = page.userId
  // Several clients of a page tell the same change, each when it is read.
  if (before === userId) return
  page.userId = userId
  if (before === undefined && isFirstRead) return
  for (const listener of [...page.listeners]) {
    try {
      listener(userId)
    } catch (failure) {
      console.error('[@quendal/auth] a listener for the change of person threw', failure)
    }
  }
}

/** Follows the store's session, so that the listeners are told when the page's person changes. */
export function followPersonOf(store: SessionCustodyStore): void {
  const { followed } = pagePerson()
  if (followed.has(store)) return
  followed.add(store)
  let known: string | null | undefined
  store.onChange((event, session) => {
    const userId = session?.user.id ?? null
    const isFirstRead = event === 'INITIAL_SESSION'
    // A client that begins without a session may be a visitor's, beside the one of the person who is signed in.
    const isNews = isFirstRead ? userId !== null : userId !== known
    known = userId
    if (isNews) setPagePerson(userId, isFirstRead)
  })
}
