import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'

/** How much of the page is covered there, for those whose last lines must not end beneath it. */
const COVERED = '--covered-bottom'

let edge: HTMLElement | undefined

function bottomEdge(): HTMLElement {
  if (edge?.isConnected) return edge
  const made = document.createElement('div')
  made.className = 'pointer-events-none fixed inset-x-0 bottom-0 z-10 flex flex-col'
  document.body.append(made)
  const { documentElement: root } = document
  new ResizeObserver(() => {
    const height = `${made.offsetHeight}px`
    const belowWindow = root.scrollHeight - innerHeight - scrollY
    root.style.setProperty(COVERED, height)
    // Else the keyboard could go to something that nobody sees.
    root.style.scrollPaddingBottom = height
    // Whoever has the last lines in sight keeps them, such as the error that has just come to stand there.
    if (belowWindow < made.offsetHeight) scrollTo({ top: root.scrollHeight, behavior: 'instant' })
  }).observe(made)
  edge = made
  return made
}

/** Over the bottom edge of the page, where all that lies there stands one above the other. */
export const AtBottomEdge = ({ children }: { children: ReactNode }) => createPortal(children, bottomEdge())
