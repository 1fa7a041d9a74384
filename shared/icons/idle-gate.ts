// The whole icon set is heavy. Nothing of it loads for a named icon until the person acts or the page is idle.
import { globalSlot } from '@quendal/kit/global-slot'
import { hasSetIcon, loadSetIcon } from './icon-set'

const IDLE_TIMEOUT_MS = 2000
const WITHOUT_IDLE_CALLBACKS_MS = 1000

interface IdleGate {
  open: boolean
  /** Whether its triggers are set. */
  armed: boolean
  readonly promise: Promise<void>
  readonly release: () => void
  cleanup: (() => void) | undefined
}

const idleGate = () =>
  globalSlot<IdleGate>('quendal.icons.idle-gate', () => {
    const { promise, resolve } = Promise.withResolvers<void>()
    return { open: false, armed: false, promise, release: resolve, cleanup: undefined }
  })

/** Lets every waiting load go on. The gate never closes again. */
export function openIconGate(): void {
  const gate = idleGate()
  gate.open = true
  gate.cleanup?.()
  gate.cleanup = undefined
  gate.release()
}

function setTriggers(): () => void {
  const listening = new AbortController()
  for (const type of ['pointerdown', 'keydown']) {
    window.addEventListener(type, openIconGate, { once: true, capture: true, passive: true, signal: listening.signal })
  }
  const idle = window.requestIdleCallback?.(openIconGate, { timeout: IDLE_TIMEOUT_MS })
  const timer = idle === undefined ? setTimeout(openIconGate, WITHOUT_IDLE_CALLBACKS_MS) : undefined
  return () => {
    listening.abort()
    clearTimeout(timer)
    if (idle !== undefined) cancelIdleCallback(idle)
  }
}

function passGate(): Promise<void> {
  const gate = idleGate()
  if (!gate.open && !gate.armed) {
    gate.armed = true
    if (typeof window !== 'undefined') gate.cleanup = setTriggers()
  }
  return gate.promise
}

/** The two ways to the icon set that a resolver is given. */
export const GATED_ICON_SET = {
  loadSetIcon: (name: string) => passGate().then(() => loadSetIcon(name)),
  hasSetIcon: (name: string) => passGate().then(() => hasSetIcon(name)),
}
