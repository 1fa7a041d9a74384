import { ChatClampPolicy, useChatClampUnfold } from '@quendal/design-system/chat-clamp'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { markFocusReturning, useOpener } from '@quendal/design-system/focus/focus-return'
import { besideNotices, useTabRing } from '@quendal/design-system/focus/tab-ring'
import { announceTopLayerHost, getTopLayerHost, MODAL_LAYER_Z, useModalLayer } from '@quendal/design-system/layers'
import { useOverlayLayer } from '@quendal/design-system/layers/use-overlay-layer'
import { TapTargetCloseButton } from '@quendal/tap-target'
import { type ReactNode, type RefObject, useCallback, useLayoutEffect, useState } from 'react'
import { fitFrames } from './fit-frames'
import { FullScreenCloseContext } from './state'

const SAFE_AREA =
  'pt-[env(safe-area-inset-top)] pr-[env(safe-area-inset-right)] pb-[env(safe-area-inset-bottom)] pl-[env(safe-area-inset-left)]'
const LAYER = 'fixed inset-0 isolate m-0 flex size-full max-h-none max-w-none flex-col overflow-hidden border-0 p-0'

interface OverlayProps {
  active: boolean
  onClose(): void
  title: string | undefined
  /** How tall the view was in the page. Its place keeps that height while the view is shown full screen. */
  height: number | undefined
  slotRef: RefObject<HTMLDivElement | null>
  children: ReactNode
}

/** Counts who draws a button that closes; the floating one shows while nobody does. */
function useCloseClaims() {
  const [claims, setClaims] = useState(0)
  const claim = useCallback(() => {
    setClaims((count) => count + 1)
    return () => setClaims((count) => count - 1)
  }, [])
  return { isClaimed: claims > 0, claim }
}

function lockScrolling(): () => void {
  const { style } = document.body
  const { overflow } = style
  style.overflow = 'hidden'
  return () => {
    style.overflow = overflow
  }
}

/** Shows the element above everything, and everything that opens meanwhile inside it. */
function enterTopLayer(element: HTMLElement): () => void {
  const hostBefore = getTopLayerHost()
  element.showPopover?.()
  announceTopLayerHost(element)
  // It leaves the top layer with the attribute `popover`.
  return () => announceTopLayerHost(hostBefore)
}

function useFullScreenFocus(content: HTMLElement | null, active: boolean): void {
  const openerOf = useOpener(active)
  useLayoutEffect(() => {
    if (!content || !active) return
    // The header's button only claims the close in this commit, and the floating one leaves with the next.
    const frame = requestAnimationFrame(() => {
      const first = content.querySelector<HTMLElement>('[data-full-screen-start]')
      focusInPlace(first ?? content.querySelector<HTMLElement>('[data-kind-full-screen-close] button'))
      if (!content.contains(focusedElement() ?? null)) focusInPlace(content)
    })
    return () => {
      cancelAnimationFrame(frame)
      const opener = openerOf(null)
      // React puts the focus back where it was once it has drawn.
      queueMicrotask(() => {
        markFocusReturning()
        focusInPlace(opener)
      })
    }
  }, [content, active, openerOf])
}

/**
 * Holds the view, and shows it full screen while active. The view stays where it is in the page: moved, its iframes would
 * load anew, its fields forget what could be undone, and a dialog around it would take the keyboard away.
 */
export function FullScreenOverlay({ active, onClose, title, height, slotRef, children }: OverlayProps) {
  const { isClaimed, claim } = useCloseClaims()
  const unfold = useChatClampUnfold() || active

  const root = { open: active, setOpen: (open: boolean) => !open && onClose() }
  const { element: content, wrap, props: layerProps } = useOverlayLayer(root, {})
  const { ref, onPointerDownCapture, onFocusCapture } = layerProps
  useModalLayer(active)
  const leaveByTab = useTabRing(active ? content : null, besideNotices)
  useLayoutEffect(() => {
    if (!content || !active) return
    const undo = [enterTopLayer(content), lockScrolling(), fitFrames(content)]
    return () => {
      for (const step of undo.reverse()) step()
    }
  }, [content, active])
  useFullScreenFocus(content, active)

  const layer = {
    popover: 'manual',
    role: 'dialog',
    'aria-modal': true,
    'aria-label': title,
    tabIndex: -1,
    'data-orvek-full-screen-layer': '',
    'data-kind-full-screen': '',
    onKeyDown: leaveByTab,
    onPointerDownCapture,
    onFocusCapture,
    style: { zIndex: MODAL_LAYER_Z },
  } as const
  return (
    <div ref={slotRef} data-kind-full-screen-slot="" style={active ? { minHeight: height } : undefined}>
      <div
        ref={ref}
        {...(active && layer)}
        className={active ? `${LAYER} bg-background text-foreground outline-none` : 'contents'}
      >
        {active && !isClaimed && (
          <span
            data-kind-full-screen-close=""
            className="absolute top-[max(0.25rem,env(safe-area-inset-top))] right-[max(0.25rem,env(safe-area-inset-right))] z-10"
          >
            <TapTargetCloseButton variant="glass" ariaLabel="Exit full screen" onClick={onClose} />
          </span>
        )}
        <div className={active ? `min-h-0 flex-1 overflow-y-auto overscroll-contain ${SAFE_AREA}` : 'contents'}>
          <div
            className={active ? 'mx-auto flex min-h-full w-full max-w-[72rem] flex-col px-3 pt-2 sm:px-4' : 'contents'}
          >
            {wrap(
              <FullScreenCloseContext value={claim}>
                <ChatClampPolicy unfold={unfold}>{children}</ChatClampPolicy>
              </FullScreenCloseContext>,
            )}
          </div>
        </div>
      </div>
    </div>
  )
}
