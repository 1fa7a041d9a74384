import { useIsClient } from '@quendal/kit/lazy'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { revealQueue } from './reveal-queue'

const canWatch = () => typeof IntersectionObserver !== 'undefined'

/**
 * True when the caller may show its content, and from then on. Until then it draws what holds its place, and hands in
 * that element, by which the queue knows what is on screen.
 */
export function useStagedReveal(enabled: boolean, placeholder: RefObject<Element | null>): boolean {
  const isClient = useIsClient()
  const isStaged = enabled && isClient && canWatch()
  const [isShown, setShown] = useState(!isStaged)
  const cameFromQueue = useRef(false)
  const waits = isStaged && !isShown

  useEffect(() => {
    if (!waits) return
    const block = revealQueue.add(() => {
      cameFromQueue.current = true
      setShown(true)
    })
    const watch = new IntersectionObserver((entries) => block.place(entries.at(-1)?.isIntersecting === true))
    if (placeholder.current) watch.observe(placeholder.current)
    return () => {
      watch.disconnect()
      block.cancel()
    }
  }, [waits, placeholder])

  useEffect(() => {
    if (!isShown || !cameFromQueue.current) return
    cameFromQueue.current = false
    revealQueue.drawn()
  }, [isShown])

  return isShown || !isStaged
}
