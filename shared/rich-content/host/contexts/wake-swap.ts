import { useLatestRef } from '@quendal/design-system/layers'
import { afterRelease } from '@quendal/kit/after-release'
import { type KeyboardEvent, useCallback, useEffect, useRef, useState } from 'react'

/** Holds from the press until the turn after its release, so that its click still finds the control. */
function usePressHold() {
  const [held, setHeld] = useState(false)
  const stopWaiting = useRef<() => void>(undefined)
  useEffect(() => () => stopWaiting.current?.(), [])

  const hold = useCallback(() => {
    if (stopWaiting.current) return
    setHeld(true)
    stopWaiting.current = afterRelease(() => {
      stopWaiting.current = undefined
      setHeld(false)
    })
  }, [])
  return { held, hold }
}

/**
 * For a control that is drawn light at first. `wake` is anything that says that somebody approaches it, and nothing
 * while nobody does: each new value asks for the body once more if an earlier load has failed. `body` is there once it
 * has loaded, but never replaces the light control in the middle of a press.
 */
export function useWakeSwap<Body>(load: () => Promise<Body>, wake: unknown) {
  const [loaded, setLoaded] = useState<{ readonly body: Body }>()
  const [swapped, setSwapped] = useState(false)
  const { held, hold } = usePressHold()
  const latestLoad = useLatestRef(load)

  const isMissing = loaded === undefined
  useEffect(() => {
    if (!wake || !isMissing) return
    let isCurrent = true
    latestLoad.current().then(
      (body) => isCurrent && setLoaded({ body }),
      (error: unknown) =>
        console.error("[rich-content] a control's loaded body failed to load; the light control stays", error),
    )
    return () => {
      isCurrent = false
    }
  }, [wake, isMissing, latestLoad])

  const ready = loaded !== undefined && (swapped || (Boolean(wake) && !held))
  if (ready && !swapped) setSwapped(true)
  return {
    body: ready ? loaded.body : undefined,
    holdProps: {
      onPointerDown: hold,
      onKeyDown: (event: KeyboardEvent) => {
        if (event.key === 'Enter' || event.key === ' ') hold()
      },
    },
  }
}
