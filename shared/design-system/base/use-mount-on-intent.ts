import { useCallback, useEffect, useMemo, useRef, useState } from 'react'

const REST_MS = 150

/** For what is only mounted once somebody seems to want it: the pointer rests on it, or it is focused or pressed. */
export function useMountOnIntent() {
  const [mounted, setMounted] = useState(false)
  const timer = useRef<number>(undefined)
  const leave = useCallback(() => window.clearTimeout(timer.current), [])
  useEffect(() => leave, [leave])
  const handlers = useMemo(() => {
    function mount() {
      leave()
      setMounted(true)
    }
    function rest() {
      leave()
      timer.current = window.setTimeout(mount, REST_MS)
    }
    return { onPointerEnter: rest, onPointerLeave: leave, onFocus: mount, onPointerDown: mount }
  }, [leave])
  return { mounted, handlers }
}
