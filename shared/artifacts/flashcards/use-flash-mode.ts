import { useLatestRef } from '@quendal/design-system/layers'
import { globalSlot } from '@quendal/kit/global-slot'
import { useFlashModeRequested } from '@quendal/rich-content/blocks/app-bindings/learning'
import { useEffect } from 'react'

interface Request {
  readonly hasArtifactId: boolean
  open(): void
}

/** A link opens one deck of the page, once. */
const flashMode = () => globalSlot('quendal.artifacts.flash-mode', () => ({ isUsed: false, queue: new Set<Request>() }))

/** The sets of a page come one after the other, so the best of them is chosen when all have asked. */
function openOne(): void {
  const mode = flashMode()
  const requests = [...mode.queue]
  mode.queue.clear()
  const chosen = requests.find(({ hasArtifactId }) => hasArtifactId) ?? requests[0]
  if (!chosen) return
  mode.isUsed = true
  chosen.open()
}

/** Opens the swipe deck of this set when the page was opened by a link that asks for one. */
export function useFlashMode(canOpen: boolean, hasArtifactId: boolean, open: () => void): void {
  const isRequested = useFlashModeRequested()
  const latest = useLatestRef(open)
  useEffect(() => {
    const mode = flashMode()
    if (!isRequested) mode.isUsed = false
    if (!isRequested || !canOpen || mode.isUsed) return
    const request = { hasArtifactId, open: () => latest.current() }
    if (mode.queue.size === 0) setTimeout(openOne)
    mode.queue.add(request)
    return () => void mode.queue.delete(request)
  }, [isRequested, canOpen, hasArtifactId, latest])
}
