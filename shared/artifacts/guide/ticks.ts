/** The list with the item in it, or without. What is so already stays as it is. */
export function withTick<Item>(ticked: readonly Item[], item: Item, isTicked: boolean): readonly Item[] {
  if (ticked.includes(item) === isTicked) return ticked
  return isTicked ? [...ticked, item] : ticked.filter((other) => other !== item)
}

/** In whole percent; 0 of nothing is 0. */
export const percentOf = (part: number, whole: number): number => (whole > 0 ? Math.round((part / whole) * 100) : 0)
