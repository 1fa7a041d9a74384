import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Point, Size } from '@quendal/diagrams/layouts/graph'
import type { OnNodesChange } from '@xyflow/react'
import { type RefObject, useCallback, useState } from 'react'
import type { NodeDensity } from '../names/density'

/** What the canvas has said of its boxes. */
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
  /** How boxes are shown at present. */
  readonly density: RefObject<NodeDensity>
  readonly onNodesChange: OnNodesChange | undefined
  /** Boxes have been put down there. */
  onPlaced(places: ReadonlyMap<string, Point>): void
}

const NONE: ReadonlyMap<string, never> = new Map<string, never>()

const withEntries = <Value>(map: ReadonlyMap<string, Value>, entries: readonly (readonly [string, Value])[]) =>
  entries.length === 0 ? map : new Map([...map, ...entries])

/** Follows boxes that are dragged, resized and measured. */
export function useBoxMoves({ density, onNodesChange, onPlaced }: BoxMoveOptions) {
  const [reports, setReports] = useState<BoxReports & { readonly placesOf?: string }>({
    places: NONE,
    resized: NONE,
    measured: NONE,
    cards: NONE,
  })
  const latest = useLatestRef({ onNodesChange, onPlaced })
  const handle: OnNodesChange = useCallback(
    (changes) => {
      const moved = changes.getByType('position').flatMap(({ id, position, dragging }) => {
        const isSound = position && Number.isFinite(position.x) && Number.isFinite(position.y)
        return isSound ? [{ id, position, isPutDown: !dragging }] : []
      })
      const putDown = new Map(moved.filter(({ isPutDown }) => isPutDown).map(({ id, position }) => [id, position]))
      const dragged = moved.filter(({ isPutDown }) => !isPutDown)
      const sizes = changes.getByType('dimensions').flatMap(({ id, dimensions, setAttributes }) => {
        return dimensions ? [{ id, size: dimensions, isPersons: Boolean(setAttributes) }] : []
      })
      const measured = sizes.map(({ id, size }) => [id, size] as const)
      const resized = sizes.filter(({ isPersons }) => isPersons).map(({ id, size }) => [id, size] as const)
      if (moved.length > 0 || sizes.length > 0) {
        setReports((last) => ({
          ...last,
          places: withEntries(
            putDown.size === 0 ? last.places : new Map([...last.places].filter(([id]) => !putDown.has(id))),
            dragged.map(({ id, position }) => [id, position] as const),
          ),
          measured: withEntries(last.measured, measured),
          resized: withEntries(last.resized, resized),
          cards: density.current === 'cards' ? withEntries(last.cards, measured) : last.cards,
        }))
      }
      if (putDown.size > 0) latest.current.onPlaced(putDown)
      latest.current.onNodesChange?.(changes)
    },
    [latest, density],
  )
  return {
    onNodesChange: handle,
    measured: reports.measured,
    cards: reports.cards,
    /** Where boxes are dragged to, and what is resized. Another graph, or another arrangement of it, begins anew. */
    movedIn(placesOf: string): Pick<BoxReports, 'places' | 'resized'> {
      if (reports.placesOf === placesOf) return reports
      const next = { ...reports, placesOf, places: NONE, resized: NONE }
      setReports(next)
      return next
    },
    forgetPlaces: () => setReports((last) => ({ ...last, places: NONE, resized: NONE })),
  }
}
