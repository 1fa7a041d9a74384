import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isFocusReturning } from '@quendal/design-system/focus/focus-return'
import { announceLayerFront, LAYER_FRONT_EVENT, type LayerFrontEvent } from '@quendal/design-system/focus/layer-front'
import { clampRectToViewport, type Rect, readViewport } from '@quendal/design-system/window-drag/rects'
import { DRAG_IGNORE_SELECTOR, layoutRectOf, useDragMove } from '@quendal/design-system/window-drag/use-drag-move'
import { sharedContext } from '@quendal/kit/shared-context'
import { type MouseEvent, type PointerEvent, type SyntheticEvent, useEffect, useMemo, useState } from 'react'

const KEEP_VISIBLE_PX = 80
const CENTRED = { x: 0, y: 0 }

interface WindowHandle {
  onPointerDown(event: PointerEvent): void
  onDoubleClick(event: MouseEvent): void
}

/** Given to the header of a floating window. */
export const WindowHandleContext = sharedContext<WindowHandle | null>(
  'quendal.design-system.dialog-window-handle',
  null,
)

const inReach = (rect: Rect) => clampRectToViewport(rect, readViewport(), { keepVisible: KEEP_VISIBLE_PX })

/** React also hands a window the events of overlays that it opened elsewhere in the page. */
const happenedIn = ({ currentTarget, target }: SyntheticEvent) => currentTarget.contains(target as Node)

/** Lets the header drag the window. Answers the handle, and the style that holds the window where it was left. */
export function useWindowDrag(card: HTMLElement | null, floating: boolean) {
  const [offset, setOffset] = useState(CENTRED)
  const moveBy = (dx: number, dy: number) => setOffset(({ x, y }) => ({ x: x + dx, y: y + dy }))
  const { onPointerDown } = useDragMove({
    element: card,
    enabled: floating,
    constrain: inReach,
    onCommit: (_rect, { delta }) => moveBy(delta.dx, delta.dy),
  })

  const isMoved = floating && offset !== CENTRED
  useEffect(() => {
    if (!card || !isMoved) return
    function bringInReach() {
      if (!card) return
      const now = layoutRectOf(card)
      const { x, y } = inReach(now)
      setOffset({ x: Math.round(offset.x + x - now.x), y: Math.round(offset.y + y - now.y) })
    }
    window.addEventListener('resize', bringInReach)
    return () => window.removeEventListener('resize', bringInReach)
  }, [card, isMoved, offset])

  const handle = useMemo<WindowHandle>(
    () => ({
      onPointerDown: (event) => happenedIn(event) && onPointerDown(event),
      onDoubleClick(event) {
        if (happenedIn(event) && !(event.target as Element).closest(DRAG_IGNORE_SELECTOR)) setOffset(CENTRED)
      },
    }),
    [onPointerDown],
  )

  // By its edges, not by a translate: a translated card would cut off the menus and popovers that open inside it.
  const { x, y } = offset
  return { handle: floating ? handle : null, style: isMoved ? { left: x, right: -x, top: y, bottom: -y } : undefined }
}

/** Sends the window back when another layer comes to the front, and forward again when it is pressed or entered. */
export function useSteppingBack(card: HTMLElement | null, steps: boolean) {
  const [sentBack, setSentBack] = useState(false)
  useEffect(() => {
    if (!card || !steps) return
    const follow = (event: Event) => setSentBack(!card.contains((event as LayerFrontEvent).detail?.element ?? null))
    document.addEventListener(LAYER_FRONT_EVENT, follow)
    announceLayerFront(card)
    return () => document.removeEventListener(LAYER_FRONT_EVENT, follow)
  }, [card, steps])

  function onPressOrFocus(event: SyntheticEvent) {
    const isHandedBack = event.type !== 'pointerdown' && isFocusReturning()
    if (steps && sentBack && happenedIn(event) && !isHandedBack) announceLayerFront(card)
  }
  return { sentBack: steps && sentBack, onPressOrFocus }
}

/** A floating window takes Escape only while the keyboard is in it, or nowhere. */
export function isEscapeOfSomethingElse({ target }: KeyboardEvent, card: HTMLElement): boolean {
  const isNowhere = !(target instanceof Element) || target === document.body || target === document.documentElement
  const holder = isNowhere ? focusedElement() : target
  return holder !== undefined && !card.contains(holder)
}
