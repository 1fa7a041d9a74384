// Whatever Escape closes stands here while it is open. The one listener is on the window, so that the page's own
// controls have had the key, and can have used it up, before anything closes.
import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey } from '@quendal/kit/keys'
import { useCallback, useEffect, useRef } from 'react'
import { useLatestRef } from './latest-ref'

/** Answers "pass" when its layer has no use for the key, which then goes to the layer below. */
export type EscapeHandler = (event: KeyboardEvent) => unknown

export interface EscapeLayer {
  raise(): void
  release(): void
}

const stack = () =>
  globalSlot('quendal.design-system.escape-stack', () => ({
    layers: [] as { readonly key: symbol; readonly handle: EscapeHandler }[],
    listening: false,
  }))

function handEscapeToTop(event: KeyboardEvent): void {
  // Held, it would close one layer after the other.
  if (event.key !== 'Escape' || event.repeat || event.defaultPrevented || isImeKey(event)) return
  // A handler may take its layer off the stack.
  for (const { handle } of [...stack().layers].reverse()) if (handle(event) !== 'pass') return
}

export function pushEscapeLayer(handle: EscapeHandler): EscapeLayer {
  const slot = stack()
  if (!slot.listening && typeof window !== 'undefined') {
    window.addEventListener('keydown', handEscapeToTop)
    slot.listening = true
  }
  const entry = { key: Symbol('escape-layer'), handle }
  const release = () => {
    const index = slot.layers.indexOf(entry)
    if (index >= 0) slot.layers.splice(index, 1)
  }
  const raise = () => {
    release()
    slot.layers.push(entry)
  }
  raise()
  return { raise, release }
}

export const escapeLayerDepth = (): number => stack().layers.length

/** Holds a layer while active, and answers the function that raises it. A change of `raiseKey` raises it too. */
export function useEscapeLayer(active: boolean, handler: EscapeHandler, raiseKey?: unknown): () => void {
  const latestHandler = useLatestRef(handler)
  const layer = useRef<EscapeLayer>(undefined)
  const raise = useCallback(() => layer.current?.raise(), [])

  useEffect(() => {
    if (!active) return
    const pushed = pushEscapeLayer((event) => latestHandler.current(event))
    layer.current = pushed
    return () => {
      pushed.release()
      layer.current = undefined
    }
  }, [active, latestHandler])

  const raisedFor = useRef(raiseKey)
  useEffect(() => {
    if (!Object.is(raisedFor.current, raiseKey)) raise()
    raisedFor.current = raiseKey
  }, [raiseKey, raise])

  return raise
}

/**
 * For a Radix part's `onEscapeKeyDown`. Radix would close its newest layer while the key is still on its way down,
 * unless the event is cancelled. So the event reads as cancelled to that one listener, and as it is to all others.
 */
export function holdOffRadixEscape(event: KeyboardEvent): void {
  const { currentTarget, eventPhase } = event
  Object.defineProperty(event, 'defaultPrevented', {
    configurable: true,
    // An event sent by a script reaches all its listeners before any microtask runs.
    get: () =>
      (event.currentTarget === currentTarget && event.eventPhase === eventPhase) ||
      Reflect.get(Event.prototype, 'defaultPrevented', event),
  })
  queueMicrotask(() => Reflect.deleteProperty(event, 'defaultPrevented'))
}
