import { useViewportStore } from '@xyflow/react'

/** Zooming in to twice the size takes so many steps. */
const STEPS = 8

export const steppedZoom = (zoom: number): number => 2 ** (Math.round(Math.log2(zoom) * STEPS) / STEPS)

/** The zoom in steps, so that what is fitted to it is fitted a few times, and not at each frame. */
export const useSteppedZoom = (): number => useViewportStore(({ transform }) => steppedZoom(transform[2]))

/** The same for names, which must also fit at the smaller end of the step. */
export const useFaceZoom = (): number => useSteppedZoom() / 2 ** (1 / (2 * STEPS))
