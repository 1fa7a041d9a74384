import { useMirrorStore } from '@quendal/data-table/model/live/stores'
import type { OpeningSettings } from '@quendal/data-table/model/settings/opening-settings'
import type { Store } from '@quendal/kit/listeners'
import { useMemo, useState } from 'react'

export interface OpenRowIds {
  /** The row whose details are open beside the table. */
  readonly activeId: string | null
  /** The row that is open in a window. */
  readonly windowId: string | null
  /** The row whose folded columns are shown. */
  readonly foldedId: string | null
  readonly focusId: string | null
  readonly expanded: ReadonlySet<string>
}

export interface OpenRows extends OpenRowIds {
  /** The same, for rows: each reads what concerns it. */
  readonly store: Store<OpenRowIds>
  setActiveId(id: string | null): void
  setWindowId(id: string | null): void
  setFoldedId(id: string | null): void
  toggleExpanded(id: string): void
}

/** An id that the host may hold. */
function useHeldId(held: string | null | undefined, tell: ((id: string | null) => void) | undefined) {
  const [own, setOwn] = useState<string | null>(null)
  const set = (id: string | null) => {
    setOwn(id)
    tell?.(id)
  }
  return [held === undefined ? own : held, set] as const
}

const NONE: ReadonlySet<string> = new Set()

/** Which rows are open, and where. */
export function useOpenRows<Row>(settings: OpeningSettings<Row>): OpenRows {
  const [activeId, setActiveId] = useHeldId(settings.selectedId, settings.onSelectedIdChange)
  const [windowId, setWindowId] = useHeldId(settings.windowRowId, settings.onWindowRowIdChange)
  const [foldedId, setFoldedId] = useState<string | null>(null)
  const [expanded, setExpanded] = useState(NONE)
  const focusId = settings.focusRowId ?? null

  const ids = useMemo(
    () => ({ activeId, windowId, foldedId, focusId, expanded }),
    [activeId, windowId, foldedId, focusId, expanded],
  )
  const store = useMirrorStore(ids)

  const toggleExpanded = (id: string) =>
    setExpanded((before) =>
      before.has(id) ? new Set([...before].filter((other) => other !== id)) : new Set(before).add(id),
    )
  return { ...ids, store, setActiveId, setWindowId, setFoldedId, toggleExpanded }
}
