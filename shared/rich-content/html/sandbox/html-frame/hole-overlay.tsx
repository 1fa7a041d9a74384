import { clientLazy } from '@quendal/kit/lazy'
import { type RefObject, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { loadRenderBlockLayer } from '../../../late-parts'
import type { RenderBlockHoles } from '../render-blocks/holes'

const RenderBlockHoleLayer = clientLazy(loadRenderBlockLayer)

interface HoleOverlayProps {
  holes: RenderBlockHoles
  frameRef: RefObject<HTMLIFrameElement | null>
}

/** What draws into the holes is loaded for a frame's first one, and stays. */
function FrameHoleLayerGate({ holes, frameRef }: HoleOverlayProps) {
  const hasHoles = useSyncExternalStore(holes.subscribe, () => holes.snapshot().length > 0)
  const [isUsed, setUsed] = useState(hasHoles)
  if (hasHoles && !isUsed) setUsed(true)
  return isUsed && <RenderBlockHoleLayer holes={holes} frameRef={frameRef} />
}

/** Lies exactly over the content of a frame, and cuts what a framed page asks to have drawn outside of it. */
export function HoleOverlay({ holes, frameRef }: HoleOverlayProps) {
  const [{ top, left }, setInset] = useState({ top: 0, left: 0 })
  useLayoutEffect(() => {
    const frame = frameRef.current
    if (!frame) return
    const { clientTop, clientLeft } = frame
    if (clientTop !== top || clientLeft !== left) setInset({ top: clientTop, left: clientLeft })
  })
  return (
    <div
      data-html-frame-blocks=""
      className="pointer-events-none absolute overflow-clip"
      style={{ inset: `${top}px ${left}px` }}
    >
      <FrameHoleLayerGate holes={holes} frameRef={frameRef} />
    </div>
  )
}
