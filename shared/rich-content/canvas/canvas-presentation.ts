export interface CanvasPresentation {
  readonly full_screen?: boolean
}

/** The canvas around a view; null outside, which is everywhere while there is no canvas. */
export const useCanvasPresentation = (): CanvasPresentation | null => null
