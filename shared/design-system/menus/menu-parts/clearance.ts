// The page says through custom properties how much of its top and bottom (a fixed header, a bar) menus keep off.

import { measureCssLength } from '@quendal/design-system/layers/measure-css-length'
import { globalSlot } from '@quendal/kit/global-slot'

const CLEARANCE_CACHE_MS = 500

export const TOP_CLEARANCE = 'var(--orvek-floating-top-clearance, var(--shell-header-h, 0px))'
export const BOTTOM_CLEARANCE = 'var(--orvek-floating-clearance, 0px)'

type CollisionPadding = number | Partial<Record<'top' | 'right' | 'bottom' | 'left', number>>

const measured = globalSlot(
  'quendal.design-system.menu-clearances',
  () => new Map<string, { px: number; at: number }>(),
)

/** Measuring forces a layout, so panels that open together `reuse` one measurement. */
export function readClearance(expression: string, { reuse }: { reuse: boolean }): number {
  const last = measured.get(expression)
  if (reuse && last && performance.now() - last.at < CLEARANCE_CACHE_MS) return last.px
  const px = Math.ceil(measureCssLength(expression))
  measured.set(expression, { px, at: performance.now() })
  return px
}

export const readTopClearance = (): number => readClearance(TOP_CLEARANCE, { reuse: false })
export const readBottomClearance = (): number => readClearance(BOTTOM_CLEARANCE, { reuse: false })

export function menuCollisionPadding(
  padding: CollisionPadding | undefined,
  topClearance: number,
  bottomClearance: number,
  fallback = 0,
) {
  const at = (side: 'top' | 'right' | 'bottom' | 'left') =>
    typeof padding === 'number' ? padding : (padding?.[side] ?? fallback)
  return {
    top: Math.max(at('top'), topClearance),
    right: at('right'),
    bottom: Math.max(at('bottom'), bottomClearance),
    left: at('left'),
  }
}
