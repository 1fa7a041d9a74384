interface LiveChoice {
  /** The person's organizations. No other is ever chosen. */
  readonly members: readonly string[]
  readonly active?: string | null
  /** The one that a list filters by. */
  readonly filtered?: string | null
  /** The organization of each row that was shown. */
  readonly shown?: readonly string[]
  readonly cap: number
}

/** Each organization costs a channel, so those come first whose changes the person is most likely to see. */
export function chooseLiveOrganizations({ members, active, filtered, shown = [], cap }: LiveChoice): string[] {
  const rowsOf = Map.groupBy(shown, (id) => id)
  const count = (id: string) => rowsOf.get(id)?.length ?? 0
  const first = [active, filtered].flatMap((id) => (id && members.includes(id) ? id : []))
  const rest = members.toSorted().toSorted((one, other) => count(other) - count(one))
  return [...new Set([...first, ...rest])].slice(0, Math.max(0, cap))
}
