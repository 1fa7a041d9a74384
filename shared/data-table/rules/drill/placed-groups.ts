/*
 * Parts row places into nested groups and ranks those groups. The parting starts from one group
 * that holds every place and refines it once for each dimension, so a group's key and values grow
 * by one step each time. The comparator takes the same dimensions, since the outermost one decides
 * whether time order applies, and it falls back on the key so that ties do not depend on the order
 * of the rows.
 */
import { splitGrain } from './dimensions'
import { nodeKey } from './groups'
import type { Places } from './measures'
import type { DimensionRef, DrillQuestion, GroupValue } from './question'
import type { RowValues } from './row-values'

export interface PlacedGroup {
  /** Of the group's values, in the order of the set. */
  readonly key: string
  readonly values: readonly GroupValue[]
  readonly places: number[]
}

/** Parts the rows by one dimension after the other. */
export function groupPlaces(values: RowValues, places: Places, refs: readonly DimensionRef[]): readonly PlacedGroup[] {
  let groups: readonly PlacedGroup[] = [{ key: '', values: [], places: [...places] }]
  for (const ref of refs) {
    const found = values.groupValues(ref)
    groups = groups.flatMap((group) => {
      // A map keeps the order of first sight: places 0, 1, 2 with A, null, A give A [0, 2], then
      // null [1].
      const parts = new Map<GroupValue, PlacedGroup>()
      for (const place of group.places) {
        const value = found[place] ?? null
        const part = parts.get(value)
        if (part) part.places.push(place)
        else parts.set(value, { key: nodeKey(group.key, value), values: [...group.values, value], places: [place] })
      }
      return [...parts.values()]
    })
  }
  return groups
}

const compareTexts = (one: string, other: string) => (one < other ? -1 : Number(one > other))

/** Which groups come first, and so are kept where there are too many. */
export function compareGroups(
  sort: DrillQuestion['sort'],
  refs: readonly DimensionRef[],
  sizeOf: (group: PlacedGroup) => number | null,
): (one: PlacedGroup, other: PlacedGroup) => number {
  const byKey = (one: PlacedGroup, other: PlacedGroup) => compareTexts(one.key, other.key)
  const hasNoFirst = ({ values }: PlacedGroup) => Number(values[0] === null)
  const newestFirst = !sort && refs[0] !== undefined && splitGrain(refs[0]).grain !== undefined
  // The group without a value stays last although the keys run backwards.
  if (newestFirst) return (one, other) => hasNoFirst(one) - hasNoFirst(other) || byKey(other, one)
  if (sort?.key === 'label') return sort.direction === 'asc' ? byKey : (one, other) => byKey(other, one)
  const direction = sort?.direction === 'asc' ? 1 : -1
  return (one, other) => {
    const [first, second] = [sizeOf(one), sizeOf(other)]
    // Groups of unknown size come last in either direction, as this is not multiplied by it.
    if (first === null || second === null) return Number(first === null) - Number(second === null) || byKey(one, other)
    return (first - second) * direction || byKey(one, other)
  }
}
