import type { EditSession, UnsavedRow } from './edit-session'

/** Where the changes of a table outlast its page. */
export interface UnsavedKeeper {
  read(): Promise<readonly UnsavedRow<never>[]>
  /** None are left to keep where the list is empty. */
  write(rows: readonly UnsavedRow<never>[]): Promise<void>
}

/** Most changes are saved sooner, and are never kept. */
const KEPT_AFTER_MS = 500

const tellNotKept = (failure: unknown) =>
  console.error('[OrvekDataTable] unsaved changes could not be kept past the end of the page', failure)

/**
 * Keeps what isn't saved, in case the computer loses power before the network is back, and brings back what an earlier page has
 * left.
 */
export function keepUnsaved(session: EditSession<never>, keeper: UnsavedKeeper): () => void {
  let isKept = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const broughtBack = keeper
    .read()
    .then((rows) => {
      isKept = rows.length > 0
      session.bringBack(rows)
    })
    .catch(tellNotKept)
  function keep() {
    timer = undefined
    const rows = session.unsavedRows()
    if (rows.length > 0 || isKept) keeper.write(rows).catch(tellNotKept)
    isKept = rows.length > 0
  }
  const stop = session.pending.subscribe(() => {
    timer ??= setTimeout(() => void broughtBack.then(keep), KEPT_AFTER_MS)
  })
  return () => {
    stop()
    clearTimeout(timer)
    if (timer !== undefined) void broughtBack.then(keep)
  }
}
