import type { ListBox } from '@quendal/bridges/contract'

/** Room for the list's shadow, which falls further down than sideways. */
const SHADOW_PX = 32
const SHADOW_BELOW_PX = 10

function sumOfStyles(element: Element, ...names: readonly string[]): number {
  const style = getComputedStyle(element)
  return names.reduce((sum, name) => sum + (Number.parseFloat(style.getPropertyValue(name)) || 0), 0)
}

/** The size that the strip's view needs to show the whole list. */
export function measureListBox(list: HTMLElement): ListBox {
  // The view is still as low as the bar, and the list would shrink to it.
  list.style.maxHeight = 'none'
  const children = [...list.children].reduce(
    (sum, child) => sum + child.getBoundingClientRect().height + sumOfStyles(child, 'margin-top', 'margin-bottom'),
    0,
  )
  const edges = sumOfStyles(list, 'padding-top', 'padding-bottom', 'border-top-width', 'border-bottom-width')
  const box = {
    width: list.offsetLeft + list.offsetWidth + SHADOW_PX,
    height: Math.round(list.offsetTop + children + edges) + SHADOW_PX + SHADOW_BELOW_PX,
  }
  list.style.maxHeight = ''
  return box
}
