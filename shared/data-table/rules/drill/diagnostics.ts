/*
 * Checks the names in a drill's declaration against the dimensions that exist, and returns a
 * sentence for each that matches none: first the named dimensions, then the levels, then their
 * breakouts. A declaration without such names gives an empty list.
 */
import { isCrossRef } from './change-question'
import { findDimension, splitGrain } from './dimensions'
import type { DrillDimension, DrillLevel } from './question'

interface DeclaredNames {
  readonly dimensions?: readonly string[]
  readonly levels?: Readonly<Record<string, DrillLevel>>
}

/** For whoever declared the drill: each name that means nothing, and why. `dropped` has the reasons by column. */
export function drillDiagnostics(
  dimensions: readonly DrillDimension[],
  { dimensions: named = [], levels = {} }: DeclaredNames,
  dropped: ReadonlyMap<string, string>,
): readonly string[] {
  const has = (key: string) => dimensions.some((dimension) => dimension.key === key)
  // Asked just for names already found missing. A breakout comes here without its grain, so
  // `created:month` is looked up in `dropped` as `created`.
  const why = (key: string) => {
    const reason = dropped.get(key)
    return reason ? ` (dropped: ${reason})` : ' (no such column)'
  }
  // Refs that `isCrossRef` accepts are passed over, since these dimensions need not hold them.
  const breakouts = Object.entries(levels).flatMap(([level, { breakouts: refs = [] }]) =>
    refs
      .filter((ref) => !isCrossRef(dimensions, ref) && !findDimension(dimensions, ref))
      .map((ref) => [level, ref] as const),
  )
  return [
    ...named
      .filter((key) => !has(key))
      .map((key) => `Drill: "${key}" is named as a Dimension but is not one${why(key)}.`),
    ...Object.keys(levels)
      .filter((key) => !has(key))
      .map((key) => `Drill: levels.${key} is declared but "${key}" is not a Dimension${why(key)}.`),
    ...breakouts.map(
      ([level, ref]) =>
        `Drill: levels.${level} offers the breakout "${ref}", which is not a Dimension${why(splitGrain(ref).key)}.`,
    ),
  ]
}
