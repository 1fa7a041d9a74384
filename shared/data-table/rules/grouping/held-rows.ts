interface Keyed {
  readonly key: string
}

/** Where a row stood when somebody began to change it, with the keys of its neighbours, the nearest first. */
export interface HeldPlace<Entry> {
  readonly entry: Entry
  readonly before: readonly string[]
  readonly after: readonly string[]
}

const MOST_NEIGHBOURS = 50

export function placeOf<Entry extends Keyed>(entries: readonly Entry[], key: string): HeldPlace<Entry> | undefined {
  const at = entries.findIndex((entry) => entry.key === key)
  const entry = entries[at]
  if (!entry) return undefined
  const keysOf = (list: readonly Entry[]) => list.map((other) => other.key)
  return {
    entry,
    before: keysOf(entries.slice(Math.max(0, at - MOST_NEIGHBOURS), at)).reverse(),
    after: keysOf(entries.slice(at + 1, at + 1 + MOST_NEIGHBOURS)),
  }
}

/**
 * The entries with the held ones where they stood among their neighbours, also if they were sorted away, or left the
 * filter, since. An editor that is open in a row would go with it, and the typed text too.
 */
export function keepHeld<Entry extends Keyed>(
  entries: readonly Entry[],
  held: ReadonlyMap<string, HeldPlace<Entry>>,
): readonly Entry[] {
  let kept = entries
  for (const [key, { entry, before, after }] of held) {
    const places = new Map(kept.map((other, place) => [other.key, place]))
    const placeAmong = (keys: readonly string[]) => places.get(keys.find((other) => places.has(other)) ?? '')
    const [at, previous = -1, next = kept.length] = [places.get(key), placeAmong(before), placeAmong(after)]
    if (at !== undefined && previous < at && at < next) continue
    const others = kept.filter((other) => other.key !== key)
    const place = previous + 1 - Number(at !== undefined && at < previous)
    kept = others.toSpliced(place, 0, (at === undefined ? undefined : kept[at]) ?? entry)
  }
  return kept
}
