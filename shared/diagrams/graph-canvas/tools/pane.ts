/*
 * Sorts panes into phones and wider ones by their width, and picks the minimap size to suit.
 */
import type { Size } from '@quendal/diagrams/layouts/graph'
import { useViewportStore } from '@xyflow/react'

const PHONE_WIDTH = 640

/** Narrow canvases have their tools in fewer places. */
export const isPhonePane = (width: number): boolean => width > 0 && width <= PHONE_WIDTH

export const usePhonePane = (): boolean => useViewportStore(({ width }) => isPhonePane(width))

export function minimapSize(paneWidth: number): Size {
  // A pane of 640 gets 120 by 80 and one of 1000 gets 200 by 140. A width of 0 is no phone and
  // falls to 160 by 110.
  if (isPhonePane(paneWidth)) return { width: 120, height: 80 }
  return paneWidth < 1000 ? { width: 160, height: 110 } : { width: 200, height: 140 }
}
