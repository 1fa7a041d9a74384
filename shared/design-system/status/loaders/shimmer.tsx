/*
 * Makes text shimmer by painting the letters with a gradient and moving it through the Web
 * Animations API. The style and the hook's ref belong on the same element: without the ref the
 * gradient stands still.
 */
import { cn } from '@quendal/design-system/cn'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { type CSSProperties, type RefCallback, useCallback, useRef } from 'react'

/**
 * The current colour stays usable here because the letters are hidden through their fill colour,
 * not through their text colour.
 */
const DIM = 'color-mix(in srgb, currentColor 18%, transparent)'

/** Paints text through a gradient, which `useShimmerSweep` moves. */
export const SHIMMER_STYLE: CSSProperties = {
  backgroundImage: `linear-gradient(90deg, ${DIM} 0%, currentColor 50%, ${DIM} 100%)`,
  backgroundSize: '200% 100%',
  backgroundClip: 'text',
  WebkitBackgroundClip: 'text',
  WebkitTextFillColor: 'transparent',
}

export function useShimmerSweep(duration = 2000): RefCallback<HTMLElement> {
  const sweep = useRef<Animation>(undefined)
  // A stable callback keeps React from detaching and attaching the ref on each render, which would
  // restart the sweep.
  return useCallback(
    (element) => {
      // React passes null on removal, so this stops the old sweep before the early return.
      sweep.current?.cancel()
      if (!element?.animate || prefersReducedMotion()) return
      // The move is one whole tile, so the loop has no jump: at 100 px wide the gradient is 200
      // px, and -200% shifts it by (100 - 200) × -2 = 200 px.
      sweep.current = element.animate(
        { backgroundPosition: ['0 0', '-200% 0'] },
        { duration, iterations: Number.POSITIVE_INFINITY, easing: 'linear' },
      )
      sweep.current.finished.catch(() => {
        // An endless animation ends only by being cancelled.
      })
    },
    [duration],
  )
}

export function ShimmerText({ text, className }: { text: string; className?: string }) {
  return (
    <span ref={useShimmerSweep()} data-shimmer="" className={cn('inline-block', className)} style={SHIMMER_STYLE}>
      {text}
    </span>
  )
}
