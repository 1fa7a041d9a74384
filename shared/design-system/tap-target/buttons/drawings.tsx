// The shapes of the family's own glyphs, on the 24-unit grid.
import { MOTION_SPIN } from '@quendal/design-system/press/busy-glyph'
import type { ReactNode } from 'react'

export function Spinning({ children }: { children: ReactNode }) {
  return <g className={`${MOTION_SPIN} origin-center`}>{children}</g>
}

/**
 * The circumference is 2π × 9, about 56.55, so a dash of 28.27 draws one half of the ring and
 * leaves the other half open. Without that gap the turning could not be seen.
 */
export const BUSY_RING = (
  <Spinning>
    <circle cx={12} cy={12} r={9} strokeDasharray={28.27} strokeDashoffset={9} />
  </Spinning>
)
export const CHEVRON_DOWN = <path d="m6 9 6 6 6-6" />
export const CROSS = <path d="M18 6 6 18M6 6l12 12" />
export const CHECK = <path d="M20 6 9 17l-5-5" />
export const MAGNIFIER = (
  <>
    <circle cx={11} cy={11} r={8} />
    <path d="m21 21-4.34-4.34" />
  </>
)
