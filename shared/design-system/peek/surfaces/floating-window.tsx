import { useSteppingBack } from '@quendal/design-system/dialog/floating-window'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { latestPress } from '@quendal/design-system/focus/press-record'
import { besideOpener, useTabRing } from '@quendal/design-system/focus/tab-ring'
import {
  FloatingLayer,
  MOTION_POPPER_AT_REST,
  PortalContainerProvider,
  useEscapeLayer,
  useFloatingLayerZIndex,
  useLatestRef,
} from '@quendal/design-system/layers'
import { layerAround } from '@quendal/design-system/layers/layer-around'
import { useOverlayContainer } from '@quendal/design-system/layers/portal-container'
import {
  clampRectToViewport,
  DRAG_IGNORE_SELECTOR,
  type Rect,
  readViewport,
  useDragMove,
} from '@quendal/design-system/window-drag'
import {
  type CSSProperties,
  type ReactNode,
  type SyntheticEvent,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { PeekWindowContext, type PeekWindowState } from '../card/contexts'
import { PEEK_ROOM_VAR } from '../card/sizes'

export const PEEK_WINDOW_Z = 1100
export const PEEK_WINDOW_MARGIN_PX = 8

export type PeekWindowPosition = Pick<Rect, 'x' | 'y'>

const keepInView = (rect: Rect) => clampRectToViewport(rect, readViewport(), { margin: PEEK_WINDOW_MARGIN_PX })

/** The kept position, else centred and a third of the way down; in view either way. */
function placed(
  { offsetWidth: width, offsetHeight: height }: HTMLElement,
  kept: PeekWindowPosition | undefined,
): PeekWindowPosition {
  const viewport = readViewport()
  const { x, y } = kept ?? { x: (viewport.width - width) / 2, y: (viewport.height - height) / 3 }
  const next = keepInView({ x, y, width, height })
  return kept?.x === next.x && kept.y === next.y ? kept : next
}

/** Whether the keyboard is in another overlay; but not in the one that the window was opened from, and lies above. */
function isEscapeOfSomethingElse(frame: HTMLElement | null, opener: HTMLElement | undefined): boolean {
  const focused = focusedElement()
  if (!focused || frame?.contains(focused)) return false
  const layer = layerAround(focused)
  return layer !== document.body && !(opener && layerAround(opener) === layer)
}

/** How long a window may take to open, since its code may have to load first. */
const LONGEST_OPENING_MS = 5000

function isOpenedByKey(focused: HTMLElement | undefined): boolean {
  const press = latestPress()
  return press?.byKey === true && press.element === focused && performance.now() - press.at < LONGEST_OPENING_MS
}

/**
 * The window lies at the page's end, far from its opener: a key that opened it brings the keyboard along. Answers what
 * had the keyboard before.
 */
function useWindowFocus(frame: HTMLElement | null, shown: boolean): HTMLElement | undefined {
  const [opening] = useState(() => {
    const focused = focusedElement()
    return { focused, byKey: isOpenedByKey(focused) }
  })
  useLayoutEffect(() => {
    if (!frame || !shown) return
    if (opening.byKey && !frame.contains(document.activeElement)) focusInPlace(frame)
    return () => {
      const hadKeyboard = frame.contains(focusedElement() ?? frame)
      // React puts the focus back where it was once it has drawn.
      queueMicrotask(() => hadKeyboard && !frame.isConnected && !focusedElement() && focusInPlace(opening.focused))
    }
  }, [frame, shown, opening])
  return opening.focused
}

interface FloatingPeekWindowProps {
  position: PeekWindowPosition | undefined
  onMove(position: PeekWindowPosition): void
  onClose(): void
  children?: ReactNode
}

/** Mounted for one opening. */
export function FloatingPeekWindow({ position, onMove, onClose, children }: FloatingPeekWindowProps) {
  const [frame, setFrame] = useState<HTMLDivElement | null>(null)
  // Not the dialog around: the window would lie under what opens beside that.
  const { container, waiting } = useOverlayContainer(true, undefined, null)
  const latest = useLatestRef({ position, onMove, onClose })
  const titleId = useId()
  const { sentBack, onPressOrFocus } = useSteppingBack(frame, true)
  const zIndex = useFloatingLayerZIndex(sentBack ? PEEK_WINDOW_Z - 1 : PEEK_WINDOW_Z)

  useLayoutEffect(() => {
    if (frame) latest.current.onMove(placed(frame, latest.current.position))
  }, [frame, latest])
  useEffect(() => {
    if (!frame) return
    const placeAgain = () => latest.current.onMove(placed(frame, latest.current.position))
    // A card that grows, when its record has loaded, must stay in view too.
    const sizes = new ResizeObserver(placeAgain)
    sizes.observe(frame)
    window.addEventListener('resize', placeAgain)
    return () => {
      sizes.disconnect()
      window.removeEventListener('resize', placeAgain)
    }
  }, [frame, latest])

  const { onPointerDown } = useDragMove({
    element: frame,
    ignore: `${DRAG_IGNORE_SELECTOR},[data-peek-no-drag]`,
    constrain: keepInView,
    onCommit: ({ x, y }) => onMove({ x, y }),
  })
  const opener = useWindowFocus(frame, position !== undefined)
  const leaveByTab = useTabRing(frame, () => besideOpener(opener?.isConnected ? opener : undefined))
  const raise = useEscapeLayer(true, (event) => {
    if (isEscapeOfSomethingElse(frame, opener)) return 'pass'
    event.preventDefault()
    onClose()
  })

  const state = useMemo<PeekWindowState>(
    () => ({ onClose: () => latest.current.onClose(), titleId, dragHandle: { onPointerDown, 'data-draggable': '' } }),
    [latest, titleId, onPointerDown],
  )
  // Its menus are inside it for React only, and must stay above it on the escape stack.
  function raiseFromInside(event: SyntheticEvent) {
    onPressOrFocus(event)
    if (event.target instanceof Node && frame?.contains(event.target)) raise()
  }
  const style = {
    left: position?.x ?? 0,
    top: position?.y ?? 0,
    visibility: position ? undefined : 'hidden',
    zIndex,
    [PEEK_ROOM_VAR]: `calc(100dvh - ${2 * PEEK_WINDOW_MARGIN_PX}px)`,
  }

  return waiting
    ? null
    : createPortal(
        <FloatingLayer>
          <div
            ref={setFrame}
            role="dialog"
            aria-modal={false}
            aria-labelledby={titleId}
            tabIndex={-1}
            data-orvek-peek-window=""
            className={`fixed w-max outline-none ${MOTION_POPPER_AT_REST}`}
            style={style as CSSProperties}
            onPointerDownCapture={raiseFromInside}
            onFocusCapture={raiseFromInside}
            onKeyDown={leaveByTab}
          >
            {/* Opened from a dialog, its menus would else be drawn in that dialog, behind it. */}
            <PortalContainerProvider container={container}>
              <PeekWindowContext value={state}>{children}</PeekWindowContext>
            </PortalContainerProvider>
          </div>
        </FloatingLayer>,
        container ?? document.body,
      )
}
