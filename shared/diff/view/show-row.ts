import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'

/** In heights of the window. */
const NEAR = 2

/**
 * Scrolls a row to the middle of what is seen. On the way to one that is far off, other rows are drawn for the first
 * time and push it away again: it is held in its place until the returned function is called, or the person scrolls.
 */
export function showRow(row: HTMLElement, list: HTMLElement): () => void {
  const isNear = Math.abs(row.getBoundingClientRect().top) < NEAR * innerHeight
  if (isNear && !prefersReducedMotion()) {
    row.scrollIntoView({ block: 'center', behavior: 'smooth' })
    return () => undefined
  }
  const hold = new ResizeObserver(() => row.scrollIntoView({ block: 'center', behavior: 'instant' }))
  const letGo = () => {
    hold.disconnect()
    list.removeEventListener('wheel', letGo)
  }
  // The first report comes at once, and does the scrolling.
  hold.observe(list)
  list.addEventListener('wheel', letGo, { passive: true })
  return letGo
}
