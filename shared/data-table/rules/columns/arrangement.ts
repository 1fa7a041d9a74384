/** How a person has arranged the columns of a table. */
export interface ColumnArrangement {
  /** Ids of all columns. */
  readonly order: readonly string[]
  readonly hidden: ReadonlySet<string>
  /** Shown although the table would fold them away for lack of room. */
  readonly kept: ReadonlySet<string>
  /** In pixels, only of columns that somebody resized. */
  readonly widths: ReadonlyMap<string, number>
}

/** The order for the columns that there are. One that it doesn't know stands at its end. */
export function completeOrder(order: readonly string[], ids: readonly string[]): readonly string[] {
  const known = new Set(ids)
  return [...new Set([...order.filter((id) => known.has(id)), ...ids])]
}

/** Takes the column out of the order, and puts it back beside the target. */
export function withColumnBeside(
  order: readonly string[],
  id: string,
  target: string,
  side: 'before' | 'after',
): readonly string[] {
  if (id === target || !order.includes(id) || !order.includes(target)) return order
  const others = order.filter((other) => other !== id)
  return others.toSpliced(others.indexOf(target) + Number(side === 'after'), 0, id)
}

/** Swaps the column with the next one on that side, over those that the person doesn't see. */
export function withColumnMoved(
  order: readonly string[],
  id: string,
  by: -1 | 1,
  isListed: (id: string) => boolean = () => true,
): readonly string[] {
  const listed = order.filter(isListed)
  const neighbour = listed[listed.indexOf(id) + by]
  if (neighbour === undefined || !listed.includes(id)) return order
  return withColumnBeside(order, id, neighbour, by === 1 ? 'after' : 'before')
}

export const without = <Value>(values: ReadonlySet<Value>, left: Value): ReadonlySet<Value> =>
  new Set([...values].filter((value) => value !== left))

export const withValue = <Value>(values: ReadonlySet<Value>, added: Value): ReadonlySet<Value> =>
  new Set([...values, added])
