import type { FitViewOptions } from '@xyflow/react'

/** How a graph is fitted into its canvas. The room that the tools take is left free by itself. */
export interface FitOptions extends Omit<FitViewOptions, 'padding'> {
  /** The room around it, as a part of the canvas. */
  readonly margin?: number
  /** The same in pixels. */
  readonly marginPx?: number
  /** Below this zoom only the graph's first row is fitted. */
  readonly leastReadableZoom?: number
}
