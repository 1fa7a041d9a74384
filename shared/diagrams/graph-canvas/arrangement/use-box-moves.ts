/*
 * Collects what the canvas reports of its boxes into one state: places under way, sizes given by a
 * person, and measured sizes. A place stays here while its box is dragged; once put down, it goes
 * to `onPlaced` instead. The reports then go on to the host. `movedIn` has to be called while
 * drawing, as it starts places and given sizes anew for another key, while measured sizes stay.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Point, Size } from '@quendal/diagrams/layouts/graph'
import { isPoint } from '@quendal/rich-content/figures/diagram-spec'
import type { OnNodesChange } from '@xyflow/react'
import { useCallback, useState } from 'react'

interface BoxReports {
  /** Where boxes are while they are dragged. */
  readonly places: ReadonlyMap<string, Point>
  /** The sizes that a person has given to groups and frames. */
  readonly resized: ReadonlyMap<string, Size>
  readonly measured: ReadonlyMap<string, Size>
  /** As measured while boxes show their cards. */
  readonly cards: ReadonlyMap<string, Size>
}

interface BoxMoveOptions {
  isShowingCards(): boolean
  readonly onNodesChange: OnNodesChange | undefined
  /** Boxes have been put down there. */
  onPlaced(places: ReadonlyMap<string, Point>): void
}

export interface BoxMoves extends Pick<BoxReports, 'measured' | 'cards'> {
  readonly onNodesChange: OnNodesChange
  /** Where boxes are dragged to, and what is resized. Another graph, or another arrangement of it, begins anew. */
  movedIn(placesOf: string): Pick<BoxReports, 'places' | 'resized'>
  forgetPlaces(): void
}

const NONE: ReadonlyMap<string, never> = new Map<string, never>()

/**
 * Gives back the same map where nothing is added, so that values remembered by it stay.
 */
const withEntries = <Value>(map: ReadonlyMap<string, Value>, entries: readonly (readonly [string, Value])[]) =>
  entries.length === 0 ? map : new Map([...map, ...entries])

/** Follows boxes that are dragged, resized and measured. */
export function useBoxMoves(options: BoxMoveOptions): BoxMoves {
  const [reports, setReports] = useState<BoxReports & { readonly placesOf?: string }>({
    places: NONE,
    resized: NONE,
    measured: NONE,
    cards: NONE,
  })
  // Lets `handle` stay the same function while it calls the newest options.
  const latest = useLatestRef(options)
  const handle: OnNodesChange = useCallback(
    (changes) => {
      const moved = changes.getByType('position').flatMap(({ id, position, dragging }) => {
        return isPoint(position) ? [{ id, position, isPutDown: !dragging }] : []
      })
      // A change that doesn't say `dragging` counts as put down too.
      const putDown = new Map(moved.filter(({ isPutDown }) => isPutDown).map(({ id, position }) => [id, position]))
      const dragged = moved.filter(({ isPutDown }) => !isPutDown)
      const sizes = changes.getByType('dimensions').flatMap(({ id, dimensions, setAttributes }) => {
        return dimensions ? [{ id, size: dimensions, isPersons: Boolean(setAttributes) }] : []
      })
      const measured = sizes.map(({ id, size }) => [id, size] as const)
      // Sizes with `setAttributes` count as the person's; these are in `measured` as well.
      const resized = sizes.filter(({ isPersons }) => isPersons).map(({ id, size }) => [id, size] as const)
      if (moved.length > 0 || sizes.length > 0) {
        // Builds on the last state, as several reports can come before the next drawing. A box put
        // down leaves `places`, or its dragged place would go on hiding the kept one.
        setReports((last) => ({
          ...last,
          places: withEntries(
            putDown.size === 0 ? last.places : new Map([...last.places].filter(([id]) => !putDown.has(id))),
            dragged.map(({ id, position }) => [id, position] as const),
          ),
          measured: withEntries(last.measured, measured),
          resized: withEntries(last.resized, resized),
          cards: latest.current.isShowingCards() ? withEntries(last.cards, measured) : last.cards,
        }))
      }
      // Stands outside the state update, which React may run twice.
      if (putDown.size > 0) latest.current.onPlaced(putDown)
      latest.current.onNodesChange?.(changes)
    },
    [latest],
  )
  return {
    onNodesChange: handle,
    measured: reports.measured,
    cards: reports.cards,
    movedIn(placesOf) {
      if (reports.placesOf === placesOf) return reports
      // Returned as well as set, so that this drawing already goes without the old places. The
      // next one finds the same key and sets nothing. Two callers with different keys would reset
      // each other without end.
      const next = { ...reports, placesOf, places: NONE, resized: NONE }
      setReports(next)
      return next
    },
    forgetPlaces: () => setReports((last) => ({ ...last, places: NONE, resized: NONE })),
  }
}
