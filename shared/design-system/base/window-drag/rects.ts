export interface Viewport {
  readonly width: number
  readonly height: number
}

/** In viewport pixels; x and y are the left and top edges. */
export interface Rect extends Viewport {
  readonly x: number
  readonly y: number
}

export type ResizeEdge = 'e' | 'w' | 'n' | 's' | 'se' | 'nw' | 'ne' | 'sw'

export interface ResizeLimits {
  readonly minWidth?: number
  readonly minHeight?: number
  readonly maxWidth?: number
  readonly maxHeight?: number
}

export interface ClampOptions {
  readonly margin?: number
  /** Shrinks a rectangle that is too large, but not below these. */
  readonly fit?: { readonly minWidth: number; readonly minHeight: number }
  /** Lets the rectangle hang off the sides and the bottom until only so many pixels are left in view. */
  readonly keepVisible?: number
}

/** The lower bound wins when the bounds cross. */
export const clamp = (value: number, lowest: number, highest: number): number =>
  Math.max(lowest, Math.min(value, highest))

export const readViewport = (): Viewport =>
  typeof window === 'undefined'
    ? { width: 1280, height: 800 }
    : { width: window.innerWidth, height: window.innerHeight }

export function resizeRect(rect: Rect, edge: ResizeEdge, dx: number, dy: number, limits: ResizeLimits = {}): Rect {
  const { minWidth = 0, minHeight = 0, maxWidth = Infinity, maxHeight = Infinity } = limits
  let { x, y, width, height } = rect
  if (edge.includes('e')) width = clamp(rect.width + dx, minWidth, maxWidth)
  if (edge.includes('s')) height = clamp(rect.height + dy, minHeight, maxHeight)
  if (edge.includes('w')) {
    width = clamp(rect.width - dx, minWidth, maxWidth)
    x += rect.width - width
  }
  if (edge.includes('n')) {
    height = clamp(rect.height - dy, minHeight, maxHeight)
    y += rect.height - height
  }
  return { x, y, width, height }
}

export function clampRectToViewport(rect: Rect, viewport: Viewport, options: ClampOptions = {}): Rect {
  const { margin = 0, fit, keepVisible = Infinity } = options
  const width = fit ? Math.min(rect.width, Math.max(fit.minWidth, viewport.width - 2 * margin)) : rect.width
  const height = fit ? Math.min(rect.height, Math.max(fit.minHeight, viewport.height - 2 * margin)) : rect.height
  const keptWidth = Math.min(keepVisible, width)
  const keptHeight = Math.min(keepVisible, height)
  return {
    x: Math.round(clamp(rect.x, margin + keptWidth - width, viewport.width - keptWidth - margin)),
    y: Math.round(clamp(rect.y, margin, viewport.height - keptHeight - margin)),
    width,
    height,
  }
}
