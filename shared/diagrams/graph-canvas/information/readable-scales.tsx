import { useOptionsStore } from '@xyflow/react'
import { useEffect } from 'react'
import { useSteppedZoom } from '../canvas/stepped-zoom'

/** Larger, titles would cover what is in their frames. */
const MOST = 3

/** At the least, buttons are drawn at this part of their size. */
const BUTTON_SIZE = 0.8

/** Keeps the titles of frames and the buttons of branches readable while the canvas is zoomed out. It draws nothing. */
export function ReadableScales() {
  const canvas = useOptionsStore(({ domNode }) => domNode)
  const zoom = useSteppedZoom()
  useEffect(() => {
    const titles = String(Math.min(Math.max(1 / zoom, 1), MOST))
    canvas?.style.setProperty('--graph-frame-title-scale', titles)
    canvas?.style.setProperty('--graph-frame-closed-scale', titles)
    canvas?.style.setProperty('--graph-fold-button-scale', String(Math.max(BUTTON_SIZE / zoom, 1)))
  }, [canvas, zoom])
  return null
}
