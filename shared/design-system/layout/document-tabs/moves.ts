import type { DropTarget } from './strip-context'

/** The order after a drop, and where the tab now stands; nothing when the target is gone. */
export function droppedOrder(
  order: readonly string[],
  dragged: string,
  { value, side }: DropTarget,
): { readonly order: string[]; readonly index: number } | undefined {
  const others = order.filter((id) => id !== '' && id !== dragged)
  const place = others.indexOf(value)
  if (place < 0) return undefined
  const index = side === 'before' ? place : place + 1
  return { order: others.toSpliced(index, 0, dragged), index }
}

/** The tab to which a key leads, round the ends. */
export function tabByKey(order: readonly string[], from: string, key: string, isRtl: boolean): string | undefined {
  if (key === 'Home') return order[0]
  if (key === 'End') return order.at(-1)
  if (key !== 'ArrowLeft' && key !== 'ArrowRight') return undefined
  const step = (key === 'ArrowRight') === isRtl ? -1 : 1
  const place = order.indexOf(from)
  return place < 0 ? order[0] : order[(place + step + order.length) % order.length]
}

type Sides = Pick<DOMRect, 'left' | 'right'>

/** How far a strip scrolls to show a tab. Of one that is wider than the strip, the start shows. */
export function wayToReveal(tab: Sides, strip: Sides, isRtl: boolean): number {
  const [left, right] = [tab.left - strip.left, tab.right - strip.right]
  if (isRtl) return right > 0 ? right : left < 0 ? Math.max(left, right) : 0
  return left < 0 ? left : right > 0 ? Math.min(right, left) : 0
}
