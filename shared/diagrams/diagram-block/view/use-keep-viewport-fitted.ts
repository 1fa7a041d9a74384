import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Viewport } from '@xyflow/react'
import { useCallback, useEffect, useRef } from 'react'
import type { Box, Size } from '../../layouts/graph'

interface KeptFit extends Size {
  /** Once a person has moved the view, it is theirs. */
  readonly enabled: boolean
  /**
   * Another value whenever boxes have changed. `depsVersion` is another one when anything else has that decides the
   * view.
   */
  readonly nodesVersion: unknown
  readonly depsVersion: unknown
  /** Of all that is drawn. */
  readBounds(): Box | undefined
  viewportFor(bounds: Box, width: number, height: number): Viewport
  apply(viewport: Viewport): void
}

const hasArea = (bounds: Box | undefined): bounds is Box =>
  bounds !== undefined && bounds.width > 0 && bounds.height > 0

const keyOf = (width: number, height: number, bounds: Box) =>
  [width, height, bounds.x, bounds.y, bounds.width, bounds.height].map(Math.round).join(' ')

/** Opens the view again when the frame or the diagram has another size. The answer forgets which size it was. */
export function useKeepViewportFitted(options: KeptFit): () => void {
  const { enabled, width, height, nodesVersion, depsVersion } = options
  const latest = useLatestRef(options)
  const applied = useRef<string>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: Other versions mean that the bounds are to be read again.
  useEffect(() => {
    const isOther = () => {
      const bounds = latest.current.readBounds()
      return hasArea(bounds) && keyOf(width, height, bounds) !== applied.current ? bounds : undefined
    }
    if (!enabled || !(width > 0 && height > 0) || !isOther()) return
    const frame = requestAnimationFrame(() => {
      const bounds = isOther()
      if (!bounds) return
      applied.current = keyOf(width, height, bounds)
      latest.current.apply(latest.current.viewportFor(bounds, width, height))
    })
    return () => cancelAnimationFrame(frame)
  }, [enabled, width, height, nodesVersion, depsVersion, latest])
  return useCallback(() => {
    applied.current = undefined
  }, [])
}
