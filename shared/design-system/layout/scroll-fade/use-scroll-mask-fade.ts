import { flag } from '@quendal/design-system/attributes'
import { type CSSProperties, type RefCallback, useCallback, useState } from 'react'
import { edgeFadeMask, type ScrollAxis, type ScrollEdges, scrollEdgesOf } from './scroll-edges'

const NOTHING_HIDDEN = { start: false, end: false }

/** Calls `measure` whenever the box, its content or its scroll position changed, until the answer is called. */
function watchScrollBox(box: HTMLElement, measure: () => void): () => void {
  let frame: number | undefined
  function callOff(): void {
    if (frame !== undefined) cancelAnimationFrame(frame)
    frame = undefined
  }
  function measureNow(): void {
    callOff()
    measure()
  }
  function measureSoon(): void {
    frame ??= requestAnimationFrame(measureNow)
  }
  const sizes = new ResizeObserver(measureNow)
  const content = new MutationObserver(measureSoon)
  sizes.observe(box)
  content.observe(box, { childList: true, subtree: true, characterData: true })
  box.addEventListener('scroll', measureSoon, { passive: true })
  return () => {
    callOff()
    sizes.disconnect()
    content.disconnect()
    box.removeEventListener('scroll', measureSoon)
  }
}

interface ScrollMaskFade {
  /** For the scrolling element. */
  readonly ref: RefCallback<HTMLElement>
  readonly style: CSSProperties
  readonly edges: ScrollEdges
}

export function useScrollMaskFade(axis: ScrollAxis = 'vertical', fade = 28, enabled = true): ScrollMaskFade {
  const [measured, setMeasured] = useState({ edges: NOTHING_HIDDEN, mirrored: false })
  const ref = useCallback(
    (box: HTMLElement | null) => {
      if (!box || !enabled) return undefined
      return watchScrollBox(box, () => {
        const edges = scrollEdgesOf(box, axis)
        // An owner whose reference is new at each draw attaches the box anew, which measures it. Were it drawn again for
        // the same answer, that would never end.
        setMeasured((last) => {
          if (edges.start === last.edges.start && edges.end === last.edges.end) return last
          return { edges, mirrored: axis === 'horizontal' && getComputedStyle(box).direction === 'rtl' }
        })
      })
    },
    [axis, enabled],
  )
  const edges = enabled ? measured.edges : NOTHING_HIDDEN
  const mask = edgeFadeMask(measured.mirrored ? { start: edges.end, end: edges.start } : edges, axis, fade)
  return { ref, style: mask ? { maskImage: mask, WebkitMaskImage: mask } : {}, edges }
}

/** Marks a strip that scrolls sideways with the edges at which it hides more. */
export function useScrollEdgeAttributes(overflow: string | undefined) {
  const scrolls = overflow === 'scroll'
  const { ref, edges } = useScrollMaskFade('horizontal', 0, scrolls)
  return { ref, attributes: scrolls ? { 'data-more-start': flag(edges.start), 'data-more-end': flag(edges.end) } : {} }
}
