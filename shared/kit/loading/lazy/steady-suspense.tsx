import { type ReactNode, Suspense, use, useState, useSyncExternalStore } from 'react'
import { afterRelease } from '../../input/after-release'

const PRESSES = ['pointerdown', 'keydown'] as const

/** A press that began while a fallback was shown. */
class PressMeanwhile {
  /** Ends with the press. It stays afterwards, since React asks again for what it has waited for. */
  over: Promise<void> | undefined

  readonly watch = (onPress: () => void) => {
    let end: (() => void) | undefined
    const begin = (event: Event) => {
      // Other keys press at once, or nothing.
      if (end || (event instanceof KeyboardEvent && event.key !== ' ')) return
      const { promise, resolve } = Promise.withResolvers<void>()
      this.over = promise
      const stopWaiting = afterRelease(() => end?.())
      end = () => {
        end = undefined
        stopWaiting()
        resolve()
      }
      onPress()
    }
    for (const type of PRESSES) window.addEventListener(type, begin, { capture: true })
    return () => {
      for (const type of PRESSES) window.removeEventListener(type, begin, { capture: true })
      end?.()
      this.over = undefined
    }
  }
}

const nothing = () => undefined

/** Drawn anew when a press begins: React then takes back a replacement that it has drawn but not shown yet. */
function Fallback({ press, children }: { press: PressMeanwhile; children: ReactNode }) {
  useSyncExternalStore(press.watch, () => press.over, nothing)
  return children
}

function AfterPress({ press }: { press: PressMeanwhile }) {
  if (press.over) use(press.over)
  return null
}

interface SteadySuspenseProps {
  readonly fallback: ReactNode
  readonly children: ReactNode
}

/**
 * A `Suspense` whose fallback may hold controls. What has loaded never takes their place in the middle of a press, whose
 * click would then reach neither.
 */
export function SteadySuspense({ fallback, children }: SteadySuspenseProps) {
  const [press] = useState(() => new PressMeanwhile())
  return (
    <Suspense fallback={<Fallback press={press}>{fallback}</Fallback>}>
      {children}
      <AfterPress press={press} />
    </Suspense>
  )
}
