import { useOptionsStore } from '@xyflow/react'
import { useEffect } from 'react'
import { useSteppedZoom } from '../canvas/stepped-zoom'

/** Larger, titles would cover what is in their frames. */
const MOST = 3

/** Keeps the titles of frames readable while the canvas is zoomed out. It draws nothing. */
export function FrameTitleScale() {
  const canvas = useOptionsStore(({ domNode }) => domNode)
  const scale = Math.min(Math.max(1 / useSteppedZoom(), 1), MOST)
  useEffect(() => {
    for (const name of ['--graph-frame-title-scale', '--graph-frame-closed-scale']) {
      canvas?.style.setProperty(name, String(scale))
    }
  }, [canvas, scale])
  return null
}
