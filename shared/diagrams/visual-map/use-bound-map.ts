import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useId, useLayoutEffect, useRef, useState } from 'react'
import type { LegendEntry, MapController, MapNodeState, PickedNode } from '../map-engine'
import { withOwnIds } from '../mermaid/drawing/own-ids'
import type { MapEngine } from './draw'

/** The engine would else cut a high map off. */
const EMBED_MAX_HEIGHT = 100_000

interface BoundMap {
  readonly engine: MapEngine | 'failed' | undefined
  readonly canvas: RefObject<HTMLElement | null>
  /** The markup that the canvas shows. */
  readonly svg: string | undefined
  readonly fills: boolean
  readonly selectedId: string | null
  readonly oneFingerPan: boolean
  readonly nodeState: MapNodeState | undefined
  onPick(node: PickedNode | null): void
}

const NO_LEGEND: readonly LegendEntry[] = []

/** Lets the drawn map be zoomed, moved and picked in. */
export function useBoundMap(options: BoundMap) {
  const { engine, canvas, svg, fills, selectedId, oneFingerPan } = options
  const [zoom, setZoom] = useState(1)
  const [legend, setLegend] = useState(NO_LEGEND)
  const controller = useRef<MapController>(undefined)
  const latest = useLatestRef(options)
  const ownId = useId().replace(/[^\w-]/g, '')

  useLayoutEffect(() => {
    const element = canvas.current
    const drawing = element?.querySelector<SVGSVGElement>('svg.ovd')
    if (!engine || engine === 'failed' || !svg || !element || !drawing) return
    // Two drawings of one page would else share their arrowheads.
    if (!drawing.id.startsWith(ownId)) withOwnIds(drawing, ownId)
    const { current: now } = latest
    const bound = engine.bindEmbed(drawing, {
      selected: now.selectedId,
      fit: 'contain',
      container: element,
      onZoom: setZoom,
      oneFingerPan: now.oneFingerPan,
      nodeState: now.nodeState,
      ...(!fills && { maxHeight: EMBED_MAX_HEIGHT }),
    })
    controller.current = bound
    setZoom(1)
    setLegend(now.nodeState ? bound.legend() : NO_LEGEND)
    const listening = new AbortController()
    const pick = (event: Event) => latest.current.onPick((event as CustomEvent<PickedNode>).detail ?? null)
    element.addEventListener('diagram:node', pick, { signal: listening.signal })
    element.addEventListener('diagram:clear', () => latest.current.onPick(null), { signal: listening.signal })
    return () => {
      listening.abort()
      bound.destroy()
      controller.current = undefined
    }
  }, [engine, canvas, svg, fills, latest, ownId])

  useLayoutEffect(() => controller.current?.select(selectedId), [selectedId])
  useLayoutEffect(() => controller.current?.setOneFingerPan(oneFingerPan), [oneFingerPan])
  const stateKey = JSON.stringify(options.nodeState)
  // biome-ignore lint/correctness/useExhaustiveDependencies: Owners make the record anew with each drawing.
  useLayoutEffect(() => {
    const { nodeState } = latest.current
    controller.current?.setNodeState(nodeState)
    setLegend((nodeState && controller.current?.legend()) ?? NO_LEGEND)
  }, [stateKey, latest])
  return { zoom, legend, controller }
}
