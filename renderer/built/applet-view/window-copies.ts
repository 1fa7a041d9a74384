// What a page stores for its window alone goes when that is closed. Where the application is ended instead, as by a computer that
// has no memory or power left, nobody has closed anything: for that, there are copies, as long as the window is open.
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage } from '@quendal/kit/page-storage'

/** A window that was asked whether it can be closed, and is still there, stays. Each further question begins this anew. */
const STAYS_AFTER_MS = 5000

/** An app has one window at most, so the copies that name it are that window's. */
const endOfCopies = () => `/of/${encodeURIComponent(new URLSearchParams(location.search).get('applet') ?? '')}`

/** To be called after each change of what the window's own storage has under the name. */
export function copyForWindow(name: string): void {
  const [own, lasting] = [pageStorage('sessionStorage'), pageStorage('localStorage')]
  if (!own || !lasting) return
  const text = own.getItem(name)
  const copy = name + endOfCopies()
  // Without room, it goes with the application.
  nullIfThrown(() => (text === null ? lasting.removeItem(copy) : lasting.setItem(copy, text)))
}

/** Gives this window what the one before it had, unless that was closed. To be called before anything looks for it. */
export function takeCopiesOfWindow(): void {
  const [own, lasting] = [pageStorage('sessionStorage'), pageStorage('localStorage')]
  const end = endOfCopies()
  const copied = () =>
    Object.keys(lasting ?? {}).flatMap((copy) => (copy.endsWith(end) ? copy.slice(0, -end.length) : []))
  for (const name of copied()) {
    const text = lasting?.getItem(name + end)
    // After a reload, the window has its own still.
    if (text && own?.getItem(name) === null) nullIfThrown(() => own.setItem(name, text))
  }
  window.addEventListener('beforeunload', () => {
    const names = copied()
    for (const name of names) lasting?.removeItem(name + end)
    setTimeout(() => {
      for (const name of names) copyForWindow(name)
    }, STAYS_AFTER_MS)
  })
}
