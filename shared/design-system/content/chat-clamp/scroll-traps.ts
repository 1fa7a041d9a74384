/** The boxes inside that scroll down by themselves, and so would catch the wheel. */
export function findVerticalScrollTraps(root: Element): Element[] {
  return [...root.querySelectorAll('*')].filter(
    (box) => ['auto', 'scroll'].includes(getComputedStyle(box).overflowY) && box.scrollHeight > box.clientHeight + 1,
  )
}
