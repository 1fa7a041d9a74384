// Keeps the snapshot fresh while the page has views that show records.
import { globalSlot } from '@quendal/kit/global-slot'
import { isPage } from '../page'
import { listenerState, subscribeRegistrations } from '../registrations'
import { CARRIES_ID } from './elements'
import { SNAPSHOT_GAP_MS, takeSnapshot } from './snapshot'

/**
 * An added subtree is reported by its top node alone, so the record may sit deeper inside it.
 */
const holdsRecord = (node: Node) =>
  node instanceof Element && (node.matches(CARRIES_ID) || node.querySelector(CARRIES_ID) !== null)

function watchPage(): () => void {
  let due: ReturnType<typeof setTimeout> | undefined
  const observer = new MutationObserver((changes) => {
    // A timer under way is left running and not pushed back, so a page that never stops changing
    // still gets its snapshot after each gap.
    if (due !== undefined || !changes.some(({ addedNodes }) => [...addedNodes].some(holdsRecord))) return
    due = setTimeout(() => {
      due = undefined
      takeSnapshot()
    }, SNAPSHOT_GAP_MS)
  })
  observer.observe(document, { childList: true, subtree: true })
  // The observer reports only later additions, so what is already on the page is read now.
  takeSnapshot()
  return () => {
    observer.disconnect()
    clearTimeout(due)
  }
}

let stopWatching: (() => void) | undefined

export const pageWatchIsOn = () => stopWatching !== undefined

function switchWatch(on: boolean): void {
  // Registrations may change often. Without this check each change would restart the observer and
  // read the whole page again.
  if (on === pageWatchIsOn()) return
  stopWatching?.()
  stopWatching = on ? watchPage() : undefined
}

/** Takes over from any copy of this module that loaded before. */
export function followRegistrations(): void {
  if (!isPage()) return
  const watch = globalSlot<{ stop?: () => void }>('quendal.kit.change-effect-watch', () => ({}))
  watch.stop?.()
  const follow = () => switchWatch(listenerState().registrations.size > 0)
  const unsubscribe = subscribeRegistrations(follow)
  watch.stop = () => {
    unsubscribe()
    switchWatch(false)
  }
  // Views may have registered before this module was loaded, and no event will tell of them.
  follow()
}
