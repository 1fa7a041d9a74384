import type { Size } from '@quendal/diagrams/layouts/graph'
import { openCanvasArea } from '../fit/chrome-reading'

/** What a graph is shown in, in pixels. */
export interface MeasuredFrame {
  readonly w: number
  readonly h: number
  /** The part that no tool covers. */
  readonly area: Size
}

const canvasIn = (frame: Element): Element => frame.querySelector('.react-flow') ?? frame

/** Nothing for a frame that has no size yet, as in a closed section. */
export function measureFrame(frame: Element): MeasuredFrame | undefined {
  const { clientWidth: w, clientHeight: h } = frame
  if (w <= 0 || h <= 0) return undefined
  const { width, height } = openCanvasArea(canvasIn(frame))
  return { w, h, area: { width: Math.round(width), height: Math.round(height) } }
}

export const usableSize = ({ w, h, area }: MeasuredFrame): Size => ({
  width: Math.min(w, area.width > 0 ? area.width : w),
  height: Math.min(h, area.height > 0 ? area.height : h),
})
