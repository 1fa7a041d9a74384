export type ScrollAxis = 'vertical' | 'horizontal'

/** Whether content is hidden before the visible part, and after it. */
export interface ScrollEdges {
  readonly start: boolean
  readonly end: boolean
}

export const SCROLL_EDGE_TOLERANCE_PX = 1

type ScrollBox = Pick<Element, `scroll${'Left' | 'Top' | 'Width' | 'Height'}` | `client${'Width' | 'Height'}`>

export function scrollEdgesOf(box: ScrollBox, axis: ScrollAxis): ScrollEdges {
  // From right to left the offset counts downwards from 0.
  const offset = axis === 'horizontal' ? Math.abs(box.scrollLeft) : box.scrollTop
  const hidden = axis === 'horizontal' ? box.scrollWidth - box.clientWidth : box.scrollHeight - box.clientHeight
  return { start: offset > SCROLL_EDGE_TOLERANCE_PX, end: offset < hidden - SCROLL_EDGE_TOLERANCE_PX }
}

/** The mask that fades content out towards each edge that hides more. */
export function edgeFadeMask({ start, end }: ScrollEdges, axis: ScrollAxis, fade: number): string | undefined {
  if (!start && !end) return undefined
  const stops = [
    start ? `transparent 0, black ${fade}px` : 'black 0',
    end ? `black calc(100% - ${fade}px), transparent 100%` : 'black 100%',
  ]
  return `linear-gradient(${axis === 'horizontal' ? 'to right' : 'to bottom'}, ${stops.join(', ')})`
}
