// Whoever draws compares by identity, so what has not changed stays the same object.

export const keepList = <Value>(before: readonly Value[], next: readonly Value[]): readonly Value[] =>
  before.length === next.length && next.every((value, at) => value === before[at]) ? before : next

/** The earlier record when both hold the same values. */
export function keepRecord<Entries extends object>(before: Entries | undefined, next: Entries): Entries {
  if (!before) return next
  const names = Object.keys(next)
  const isSame =
    names.length === Object.keys(before).length &&
    names.every((name) => Reflect.get(next, name) === Reflect.get(before, name))
  return isSame ? before : next
}

export const keepSet = (before: ReadonlySet<string> | undefined, next: ReadonlySet<string>): ReadonlySet<string> =>
  before && before.size === next.size && before.isSubsetOf(next) ? before : next

/** A copy where they differ, as whoever keeps the next one may change it. */
export function keepMap<Value>(
  before: ReadonlyMap<string, Value> | undefined,
  next: ReadonlyMap<string, Value>,
): ReadonlyMap<string, Value> {
  const isSame = before?.size === next.size && [...next].every(([key, value]) => before.get(key) === value)
  return isSame && before ? before : new Map(next)
}
