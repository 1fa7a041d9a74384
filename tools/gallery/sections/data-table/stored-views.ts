/*
 * Keeps the saved views of a table in localStorage and gives them to React as a view store. A
 * change is written there first and then announced, upon which subscribers read the text again.
 */
import type { ViewStore } from '@quendal/data-table/around/toolbar/table-view-tabs'
import { type SavedView, withViewChange } from '@quendal/data-table/rules/views/saved-views'
import { parseJson } from '@quendal/kit/parse-json'
import { useMemo, useSyncExternalStore } from 'react'

/**
 * The browser's storage event reaches other windows but not the one that wrote, so that one needs
 * an event of its own.
 */
const CHANGED = 'gallery:views'

/**
 * Returns the raw text, not parsed views: useSyncExternalStore compares snapshots by identity, and
 * a freshly parsed array would differ on each read.
 */
const read = (key: string) => localStorage.getItem(key) ?? '[]'

function listen(listener: () => void): () => void {
  window.addEventListener('storage', listener)
  window.addEventListener(CHANGED, listener)
  return () => {
    window.removeEventListener('storage', listener)
    window.removeEventListener(CHANGED, listener)
  }
}

/** Views that all windows of the gallery share. */
export function useStoredViews(tableId: string): ViewStore {
  const key = `gallery-views-${tableId}`
  const text = useSyncExternalStore(listen, () => read(key))
  // Parses again only when the stored text or the key has changed, so the views keep their
  // identity between other renders.
  return useMemo(() => {
    const views = parseJson(text) as readonly SavedView[]
    return {
      views,
      onChange(_, change) {
        // Another window may have added some meanwhile, so that only the one change counts.
        const now = parseJson(read(key)) as readonly SavedView[]
        localStorage.setItem(key, JSON.stringify(withViewChange(now, change)))
        window.dispatchEvent(new Event(CHANGED))
      },
    }
  }, [key, text])
}
