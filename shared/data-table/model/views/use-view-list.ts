import { type SavedView, type SavedViewChange, withViewChange } from '@quendal/data-table/rules/views/saved-views'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { stableJson } from '@quendal/kit/stable-json'
import { useCallback, useMemo, useRef, useState } from 'react'

/** Where a host keeps the views of a table. */
export interface ViewStore {
  readonly views: readonly SavedView[]
  /** Gets the whole new list, and the one change that made it. */
  onChange(views: readonly SavedView[], change: SavedViewChange): void
  readonly defaultLabel?: string
  readonly presets?: ViewPresets
}

/** Views of the host's own, which it applies in its way. */
export interface ViewPresets {
  readonly groups: readonly { readonly views: readonly PresetView[] }[]
  /** The one in force. */
  readonly activeId?: string | null
  /** The person asks for the default view while a preset is in force. */
  onLeave?(): void
}

export interface PresetView {
  readonly id: string
  readonly name: string
  open(): unknown
}

const NONE: readonly SavedView[] = []

/** The saved views. What was changed shows at once, until the store answers with a new list, however late that is. */
export function useViewList(store: ViewStore | undefined) {
  const given = store?.views ?? NONE
  // Hosts may make an equal list at every drawing, which is no answer.
  const answer = useMemo(() => stableJson(given), [given])
  const [handed, setHanded] = useState({ answer, views: given })
  const views = handed.answer === answer ? handed.views : given

  // Several changes in one turn build on each other.
  const now = useRef({ answer, views })
  if (now.current.answer !== answer) now.current = { answer, views: given }
  const latestStore = useLatestRef(store)
  const change = useCallback(
    (one: SavedViewChange) => {
      const next = { answer: now.current.answer, views: withViewChange(now.current.views, one) }
      now.current = next
      setHanded(next)
      latestStore.current?.onChange(next.views, one)
    },
    [latestStore],
  )
  return { views, change, viewsNow: () => now.current.views }
}
