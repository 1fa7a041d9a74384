import type { PeekSectionBlock, PeekSectionRow } from '@quendal/design-system/peek/blocks/block'
import { SearchGlyph } from '@quendal/icons/glyphs'
import { useCallback, useEffect, useSyncExternalStore } from 'react'
import { webSearchHref } from '../addresses'
import { useContactValuesHost, type WebSearchSnapshot, type WebSearchStore } from '../host'

/** A search that a value has started, kept while the value stays on the page. */
export interface StartedSearch {
  readonly query: string
  readonly store: WebSearchStore
}

const NO_SEARCH: WebSearchSnapshot = { phase: 'error', count: null }

function statusOf({ phase, answering, count }: WebSearchSnapshot): PeekSectionRow['status'] {
  if (phase === 'searching') return { text: 'Searching…' }
  if (answering) return { text: 'Writing answer…' }
  if (phase === 'ready' && count !== null) return { text: `${count} results`, tone: 'success' }
  return phase === 'empty' ? { text: 'No results' } : undefined
}

/** The row that searches for the value, and what the search has answered. It is used by an open card. */
export function useWebSearch(
  query: string,
  started: StartedSearch | undefined,
  onStart: (search: StartedSearch) => void,
): { row?: PeekSectionRow; answer?: PeekSectionBlock } {
  const { searchWeb, prefetchWebSearch } = useContactValuesHost()
  useEffect(() => {
    if (!query || !prefetchWebSearch) return
    try {
      onStart({ query, store: prefetchWebSearch(query) })
    } catch (error) {
      console.error("[design-system] the host's web search did not start", error)
    }
  }, [query, prefetchWebSearch, onStart])

  const store = started?.query === query ? started.store : undefined
  const subscribe = useCallback((listener: () => void) => store?.subscribe(listener) ?? (() => {}), [store])
  const snapshot = useSyncExternalStore(subscribe, () => store?.get() ?? NO_SEARCH)

  if (!query) return {}
  const row = { text: 'Search the web', glyph: SearchGlyph }
  if (!searchWeb) return { row: { ...row, href: webSearchHref(query) } }
  const { answer } = snapshot
  return {
    row: {
      ...row,
      ...(answer && { text: 'Full search results' }),
      status: store && statusOf(snapshot),
      onSelect: () => searchWeb(query),
    },
    answer: answer
      ? { section: 'From the web', glyph: SearchGlyph, text: answer, markdown: true, clamp: 4 }
      : undefined,
  }
}
