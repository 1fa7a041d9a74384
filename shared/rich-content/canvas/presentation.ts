import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** The shape of the canvas that an artifact is drawn in. */
export interface CanvasPresentation {
  /** As the canvas declares it; without it the shape follows from the width. */
  readonly orientation?: 'portrait' | 'landscape'
  /** As wide as a phone. */
  readonly isNarrow: boolean
  readonly isFullscreen: boolean
  /** Of the area to draw in, in pixels. */
  readonly width: number
  readonly height: number
}

const PresentationContext = sharedContext<CanvasPresentation | null>('@quendal/rich-content/canvas-presentation', null)

/** Put around everything that a canvas draws. */
export const CanvasPresentationProvider = PresentationContext.Provider

/** The canvas around a view; null outside of any. */
export const useCanvasPresentation = (): CanvasPresentation | null => use(PresentationContext)
