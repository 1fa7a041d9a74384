/** Where a row stood when somebody began to change it. */
export interface HeldPlace<Entry> {
  readonly entry: Entry
  /** Keys of the entries before it, the nearest first. */
  readonly before: readonly string[]
}

const MOST_NEIGHBOURS = 50

export function placeOf<Entry extends { readonly key: string }>(
  entries: readonly Entry[],
  key: string,
): HeldPlace<Entry> | undefined {
  const at = entries.findIndex((entry) => entry.key === key)
  const entry = entries[at]
  const before = entries.slice(Math.max(0, at - MOST_NEIGHBOURS), Math.max(0, at)).map((other) => other.key)
  return entry && { entry, before: before.reverse() }
}

/**
 * The entries with the held ones where they stood, also if they were sorted away, or left the filter, since. An editor
 * that is open in a row would go with it, and so would the typed text.
 */
export function keepHeld<Entry extends { readonly key: string }>(
  entries: readonly Entry[],
  held: ReadonlyMap<string, HeldPlace<Entry>>,
): readonly Entry[] {
  let kept = entries
  for (const [key, { entry, before }] of held) {
    const at = kept.findIndex((other) => other.key === key)
    const previous = at > 0 ? kept[at - 1]?.key : undefined
    // What came between them and was not there before may stay: only the held row must not move past its neighbours.
    if (at !== -1 && previous === before[0]) continue
    const others = kept.filter((other) => other.key !== key)
    const neighbour = before.find((other) => others.some((candidate) => candidate.key === other))
    const place = neighbour === undefined ? 0 : others.findIndex((other) => other.key === neighbour) + 1
    if (at === place) continue
    kept = others.toSpliced(place, 0, kept[at] ?? entry)
  }
  return kept
}
