import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { clientLazy } from '@quendal/kit/lazy'
import { toast } from '@quendal/kit/notify'
import { useEffect, useState } from 'react'
import type { BlockControlsPanelButtonProps, CellInputProps, InlineRowPopoverBodyProps } from './panel'

// The panel with its fields, menus and sheets is far larger than the blocks that offer it, and most blocks are only read.
const loadPanel = () => import('./panel')

export const LatePanelButton = clientLazy<BlockControlsPanelButtonProps>(
  async () => (await loadPanel()).BlockControlsPanelButton,
)
export const LateCellInput = clientLazy<CellInputProps>(async () => (await loadPanel()).CellInput)
export const LateInlineRow = clientLazy<InlineRowPopoverBodyProps>(async () => (await loadPanel()).InlineRowPopoverBody)

const PARTS = [LatePanelButton, LateCellInput, LateInlineRow]

const isPanelLoaded = () => PARTS.every((part) => part.isLoaded())
const preloadPanel = () => Promise.all(PARTS.map((part) => part.preload()))

/** Begins to load the panel. Nobody has asked for it yet, and so nobody hears of a failure. */
function warmPanel(): void {
  if (!isPanelLoaded()) preloadPanel().catch(() => {})
}

/**
 * Whether the panel can be drawn. It is loaded once it is wanted, and a failure is told; `warm` only begins to load it.
 * A failure also calls `forget`, so that an old press doesn't open the panel when something else has loaded it much
 * later.
 */
export function useControlsPanelReady(
  isWanted: boolean,
  forget?: () => void,
): { readonly ready: boolean; warm(): void } {
  const [, redraw] = useState(0)
  const forgetLatest = useLatestRef(forget)
  const ready = isPanelLoaded()
  useEffect(() => {
    if (!isWanted || isPanelLoaded()) return
    let isDropped = false
    preloadPanel().then(
      () => {
        if (!isDropped) redraw((count) => count + 1)
      },
      () => {
        if (isDropped) return
        forgetLatest.current?.()
        toast.error('Controls did not load', { description: 'Check the connection and try again' })
      },
    )
    return () => {
      isDropped = true
    }
  }, [isWanted, forgetLatest])
  return { ready, warm: warmPanel }
}
