import { flag } from '@quendal/design-system/attributes'
import { useCallback, useState } from 'react'

const SCROLL_EDGE_SLACK_PX = 2

/** Each is true while more content lies beyond that edge. */
interface ScrollEdges {
  readonly top: boolean
  readonly bottom: boolean
}

const NO_EDGES: ScrollEdges = { top: false, bottom: false }

function edgesOf({ scrollTop, scrollHeight, clientHeight }: Element): ScrollEdges {
  const hidden = scrollHeight - clientHeight
  if (hidden <= SCROLL_EDGE_SLACK_PX) return NO_EDGES
  return { top: scrollTop > SCROLL_EDGE_SLACK_PX, bottom: scrollTop < hidden - SCROLL_EDGE_SLACK_PX }
}

/** Follows a scroller's edges. The caller is drawn again only when one comes or goes. */
export function useScrollFade() {
  const [edges, setEdges] = useState(NO_EDGES)

  const ref = useCallback((scroller: HTMLElement | null) => {
    if (!scroller) return
    let known: ScrollEdges | undefined
    const measure = () => {
      const now = edgesOf(scroller)
      if (now.top === known?.top && now.bottom === known.bottom) return
      known = now
      setEdges(now)
    }
    const frame = requestAnimationFrame(measure)
    const sizes = new ResizeObserver(measure)
    const content = new MutationObserver(measure)
    scroller.addEventListener('scroll', measure, { passive: true })
    sizes.observe(scroller)
    content.observe(scroller, { childList: true, characterData: true, subtree: true })
    return () => {
      cancelAnimationFrame(frame)
      scroller.removeEventListener('scroll', measure)
      sizes.disconnect()
      content.disconnect()
    }
  }, [])

  const fadeProps = {
    'data-fade-top': flag(edges.top),
    'data-fade-bottom': flag(edges.bottom),
    className: 'orvek-scroll-fade',
  }
  return { ref, edges, fadeProps }
}
