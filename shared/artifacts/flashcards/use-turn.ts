import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

export type Side = 'front' | 'back'

const TURN = [{ transform: 'perspective(1000px) rotateY(0deg)' }, { transform: 'perspective(1000px) rotateY(180deg)' }]
const TIMING = { duration: 500, easing: 'cubic-bezier(0.4, 0, 0.2, 1)', fill: 'both' } as const

/** Turns the element from one side to the other, and back when it is asked again meanwhile. */
export function useTurn(pair: RefObject<HTMLElement | null>) {
  const [side, setSide] = useState<Side>('front')
  const [isTurning, setTurning] = useState(false)
  const running = useRef<Animation>(undefined)
  const target = useRef(side)

  function flip(): void {
    target.current = target.current === 'front' ? 'back' : 'front'
    setSide(target.current)
    outdatePresses()
    if (running.current) running.current.reverse()
    else if (typeof pair.current?.animate === 'function' && !prefersReducedMotion()) setTurning(true)
  }

  useLayoutEffect(() => {
    if (!isTurning || !pair.current) return
    const turn = pair.current.animate(TURN, { ...TIMING, direction: target.current === 'back' ? 'normal' : 'reverse' })
    running.current = turn
    turn.onfinish = () => {
      // The end of the animation and the new side must show in the same frame: else the card would flash its other
      // side.
      running.current = undefined
      flushSync(() => setTurning(false))
      turn.cancel()
    }
    return () => {
      running.current = undefined
      turn.cancel()
    }
  }, [isTurning, pair])

  return { side, isTurning, flip }
}
