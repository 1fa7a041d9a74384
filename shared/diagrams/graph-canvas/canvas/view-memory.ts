import { globalSlot } from '@quendal/kit/global-slot'
import type { Viewport } from '@xyflow/react'

/** How a canvas was left. */
interface CanvasView {
  readonly viewport?: Viewport
  /** The folded boxes. */
  readonly fold?: readonly string[]
}

/** It lasts as long as the page. What must last longer lies in the host's store. */
const views = globalSlot('quendal.graph-canvas.views', () => new Map<string, CanvasView>())

export const rememberedView = (sessionId: string | undefined): CanvasView =>
  (sessionId === undefined ? undefined : views.get(sessionId)) ?? {}

export function rememberView(sessionId: string | undefined, view: CanvasView): void {
  if (sessionId !== undefined) views.set(sessionId, { ...views.get(sessionId), ...view })
}
