import type { CSSProperties, ReactNode } from 'react'
import { useSteppedZoom } from '../canvas/stepped-zoom'

/** Larger, titles would cover what is in their frames. */
const MOST = 3

/** At the least, buttons are drawn at this part of their size. */
const BUTTON_SIZE = 0.8

const scalesAt = (zoom: number) => {
  const titles = Math.min(Math.max(1 / zoom, 1), MOST)
  return {
    '--graph-frame-title-scale': titles,
    '--graph-frame-closed-scale': titles,
    '--graph-fold-button-scale': Math.max(BUTTON_SIZE / zoom, 1),
  } as CSSProperties
}

/**
 * Titles of frames and buttons of branches in here can stay readable while the canvas is zoomed out. On the canvas itself
 * these properties would make the page style all boxes anew at each step of a zoom.
 */
export function ReadableScales({ children }: { readonly children: ReactNode }) {
  const zoom = useSteppedZoom()
  return (
    <div className="contents" style={scalesAt(zoom)}>
      {children}
    </div>
  )
}
