/** The list with the item, or without it. When that is so already, the same list comes back. */
export function withTick<Item>(ticked: readonly Item[], item: Item, isTicked: boolean): readonly Item[] {
  if (ticked.includes(item) === isTicked) return ticked
  return isTicked ? [...ticked, item] : ticked.filter((other) => other !== item)
}

/** In whole percent. Where there is nothing to do, 0. */
export const percentOf = (part: number, whole: number): number => (whole > 0 ? Math.round((part / whole) * 100) : 0)
