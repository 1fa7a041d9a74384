import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { OnMove, ReactFlowProps, Viewport } from '@xyflow/react'
import { type HTMLAttributes, useState } from 'react'
import { ViewMoves } from './moves'
import { rememberView } from './view-memory'

type ElementProps = Pick<HTMLAttributes<HTMLDivElement>, 'onPointerDownCapture' | 'onWheelCapture' | 'onFocusCapture'>

interface MovesOf {
  /** What the host itself listens for on the canvas's element. */
  readonly element: ElementProps
  readonly sessionId: string | undefined
  onMoveStart?(isPersons: boolean, viewport: Viewport): void
  onMove?: OnMove
  onMoveEnd?(isPersons: boolean, viewport: Viewport): void
}

/** Where the library moves the view without saying that a person does. */
const MOVED_BY_HAND = '.react-flow__node, .react-flow__handle, [data-graph-minimap]'

const isMovedByHand = (target: EventTarget) => target instanceof Element && target.closest(MOVED_BY_HAND) !== null

/** Tells the host of each move, and whose it is. */
export function useMoves({ element, sessionId, onMoveStart, onMove, onMoveEnd }: MovesOf): {
  readonly moves: ViewMoves
  readonly libraryProps: Pick<ReactFlowProps, 'onMoveStart' | 'onMove' | 'onMoveEnd'>
  readonly elementProps: ElementProps
} {
  const [moves] = useState(() => new ViewMoves())
  const latest = useLatestRef({ sessionId, onMoveStart, onMove, onMoveEnd })
  // The library tells all its boxes and lines of a handler that is another one.
  const [libraryProps] = useState(() => {
    const begin: OnMove = (event, viewport) => {
      const isPersons = moves.begin(Boolean(event))
      if (isPersons !== undefined) latest.current.onMoveStart?.(isPersons, viewport)
    }
    return {
      onMoveStart: begin,
      // A move without an event has no beginning of its own.
      onMove(event, viewport) {
        begin(event, viewport)
        latest.current.onMove?.(event, viewport)
      },
      onMoveEnd(event, viewport) {
        const isPersons = moves.end(Boolean(event))
        rememberView(latest.current.sessionId, { viewport })
        latest.current.onMoveEnd?.(isPersons, viewport)
      },
    } satisfies Pick<ReactFlowProps, 'onMoveStart' | 'onMove' | 'onMoveEnd'>
  })
  return {
    moves,
    libraryProps,
    elementProps: {
      onPointerDownCapture(event) {
        element.onPointerDownCapture?.(event)
        const { target, currentTarget } = event
        if (!isMovedByHand(target)) return
        moves.hold()
        const release = () => {
          moves.release()
          for (const type of ['pointerup', 'pointercancel']) view?.removeEventListener(type, release, true)
        }
        const view = currentTarget.ownerDocument.defaultView
        for (const type of ['pointerup', 'pointercancel']) view?.addEventListener(type, release, true)
      },
      onWheelCapture(event) {
        element.onWheelCapture?.(event)
        if (isMovedByHand(event.target)) moves.mark()
      },
      // The library brings a box into view that is reached by Tab.
      onFocusCapture(event) {
        element.onFocusCapture?.(event)
        if (isMovedByHand(event.target) && event.target.matches(':focus-visible')) moves.mark()
      },
    },
  }
}
