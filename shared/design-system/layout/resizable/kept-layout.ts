import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { isFiniteNumber, isPlainRecord } from '@quendal/kit/unknown-value'
import type { LayoutStorage } from 'react-resizable-panels'

const isShare = (size: unknown) => isFiniteNumber(size) && size >= 0 && size <= 100

/** Anything else would make the panels library throw while the page draws. */
function isSplitLayout(kept: unknown): kept is { leading: number; trailing: number } {
  return isPlainRecord(kept) && Object.keys(kept).length === 2 && isShare(kept.leading) && isShare(kept.trailing)
}

/**
 * Keeps the layouts of splits. The library names panels by their ids, which are ids of elements too and so begin anew in
 * every split; what is kept says "leading" and "trailing".
 */
export function splitLayouts(storage: PageStorage | undefined, idPrefix: string): LayoutStorage {
  const withoutPrefix = (text: string) => text.replaceAll(idPrefix, '')
  return {
    getItem(key) {
      const kept = storedJson(storage, withoutPrefix(key))
      if (!isSplitLayout(kept) || kept.leading + kept.trailing === 0) return null
      return JSON.stringify(Object.fromEntries(Object.entries(kept).map(([pane, size]) => [idPrefix + pane, size])))
    },
    setItem(key, layout) {
      try {
        storage?.setItem(withoutPrefix(key), withoutPrefix(layout))
      } catch {
        // A full or refused storage only means that the layout is not remembered.
      }
    },
  }
}
