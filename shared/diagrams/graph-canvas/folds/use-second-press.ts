import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { doublePressBeganAt, isSecondHalf } from '@quendal/kit/presses/double-press'
import { useCallback, useEffect, useRef } from 'react'

interface Press {
  readonly id: string
  readonly at: number
}

/**
 * The first press of two moves the button away from the pointer, and the second would meet whatever lies there then. It
 * counts for the button all the same, so that a double press ends where it began.
 */
export function useSecondPress(canvas: HTMLElement | null, toggle: (id: string) => void): (id: string) => void {
  const last = useRef<Press>(undefined)
  const latest = useLatestRef(toggle)
  useEffect(() => {
    if (!canvas) return
    const take = (event: MouseEvent) => {
      const { current: press } = last
      const beganAt = isSecondHalf(event) && doublePressBeganAt()
      if (!press || !beganAt || beganAt > press.at) return
      const button = (event.target as Element).closest('button')
      const isSame = button?.closest('[data-graph-node-for]')?.getAttribute('data-graph-node-for') === press.id
      if (event.type === 'click' && isSame) return
      event.stopPropagation()
      event.preventDefault()
      if (event.type === 'click') latest.current(press.id)
      last.current = undefined
    }
    const types = ['click', 'dblclick'] as const
    for (const type of types) canvas.addEventListener(type, take, true)
    return () => {
      for (const type of types) canvas.removeEventListener(type, take, true)
    }
  }, [canvas, latest])
  return useCallback(
    (id) => {
      last.current = { id, at: performance.now() }
      latest.current(id)
    },
    [latest],
  )
}
