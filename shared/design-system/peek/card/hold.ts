// A menu or a field in use holds the surface around its card open, wherever the pointer goes.
import { sharedContext } from '@quendal/kit/shared-context'
import { use, useCallback, useLayoutEffect, useState } from 'react'

type PeekHold = (held: boolean) => void

export const PeekHoldContext = sharedContext<PeekHold>('@quendal/design-system/peek-hold', () => {})

export function usePeekHold(active: boolean): void {
  const hold = use(PeekHoldContext)
  useLayoutEffect(() => {
    if (!active) return
    hold(true)
    return () => hold(false)
  }, [active, hold])
}

export function useHoldCount(): readonly [held: boolean, change: PeekHold] {
  const [count, setCount] = useState(0)
  const change = useCallback((held: boolean) => setCount((before) => Math.max(0, before + (held ? 1 : -1))), [])
  return [count > 0, change]
}
