/** Between neighbours in the row. */
const GAP_PX = 6

/** The order in which actions fold: the last first, and those that stay only after all others. */
export function foldingOrder(actions: readonly { readonly stay?: boolean }[]): number[] {
  const last = actions.map((_, index) => index).reverse()
  return [...last.filter((index) => !actions[index]?.stay), ...last.filter((index) => actions[index]?.stay)]
}

interface ToolbarWidths {
  readonly available: number
  readonly actions: readonly number[]
  readonly more: number
  /** Nothing when there is no leading node. */
  readonly leading?: number
}

/** How many actions must fold, in their folding order, for the rest to fit. */
export function countFolded({ available, actions, more, leading }: ToolbarWidths, order: readonly number[]): number {
  if (available === 0) return 0
  const base = leading !== undefined && actions.length > 0 ? leading + GAP_PX : 0
  let needed = base + actions.reduce((sum, width) => sum + width + GAP_PX, 0) - (actions.length > 0 ? GAP_PX : 0)
  if (needed <= available) return 0
  // From the first fold on, the row ends in the button for the others.
  needed += GAP_PX + more
  for (const [index, action] of order.entries()) {
    needed -= (actions[action] ?? 0) + GAP_PX
    if (needed <= available) return index + 1
  }
  return order.length
}
