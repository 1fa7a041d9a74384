// A ref names a dimension: "status", "created:month", or "crm:company", which lies in another source.
import type { DimensionRef, DrillDimension, DrillLevel, GroupValue, TimeGrain } from './question'
import { bucketLabel, DATE_GRAINS, isTimeGrain } from './time-grains'

/**
 * Cuts at the last colon, and only if a grain follows it: `created:month` gives `created` and
 * `month`, while `crm:company` stays whole as a key. A colon at the very start does not count.
 */
export function splitGrain(ref: DimensionRef): { readonly key: string; readonly grain?: TimeGrain } {
  const at = ref.lastIndexOf(':')
  const grain = ref.slice(at + 1)
  return at > 0 && isTimeGrain(grain) ? { key: ref.slice(0, at), grain } : { key: ref }
}

/**
 * Cuts at the first colon, unless all that follows is a grain. So `crm:created:month` gives the
 * source `crm` and the ref `created:month`, while `created:month` has no source.
 */
export function splitSource(ref: DimensionRef): { readonly source?: string; readonly ref: DimensionRef } {
  const at = ref.indexOf(':')
  const rest = ref.slice(at + 1)
  return at > 0 && !isTimeGrain(rest) ? { source: ref.slice(0, at), ref: rest } : { ref }
}

/** Whether two refs are of one dimension, whatever their grains. */
export const isSameDimension = (one: DimensionRef, other: DimensionRef): boolean =>
  splitGrain(one).key === splitGrain(other).key

export function findDimension(dimensions: readonly DrillDimension[], ref: DimensionRef): DrillDimension | undefined {
  const { key } = splitGrain(ref)
  return dimensions.find((dimension) => dimension.key === key)
}

export const isTimeRef = (dimensions: readonly DrillDimension[], ref: DimensionRef): boolean =>
  findDimension(dimensions, ref)?.kind === 'time'

/**
 * `Object.hasOwn` keeps a dimension whose key is `constructor` from picking up an inherited
 * property as its level. Levels that match no dimension are ignored here and told by
 * `drillDiagnostics`.
 */
export const withLevels = (
  dimensions: readonly DrillDimension[],
  levels: Readonly<Record<string, DrillLevel>>,
): readonly DrillDimension[] =>
  dimensions.map((dimension) =>
    Object.hasOwn(levels, dimension.key) ? { ...dimension, level: levels[dimension.key] } : dimension,
  )

/** Everything by which rows can be grouped. */
export const dimensionRefs = (dimensions: readonly DrillDimension[]): readonly DimensionRef[] =>
  dimensions.flatMap(({ key, kind, grains = DATE_GRAINS }) =>
    kind === 'time' ? grains.map((grain) => `${key}:${grain}`) : [key],
  )

/**
 * A ref that matches no dimension is its own label, so a stale ref still shows as something.
 */
export function dimensionLabel(dimensions: readonly DrillDimension[], ref: DimensionRef): string {
  const { grain } = splitGrain(ref)
  const label = findDimension(dimensions, ref)?.label
  if (label === undefined) return ref
  return grain ? `${label} by ${grain}` : label
}

export const NO_VALUE_LABEL = 'No value'

/**
 * The order decides. An empty value of a dimension with `labelFrom` gets the empty label before
 * `labelFor` can see it; without `labelFrom`, `labelFor` has the say even over an empty value, and
 * receives null for undefined.
 */
export function valueLabel(
  dimensions: readonly DrillDimension[],
  ref: DimensionRef,
  value: GroupValue | undefined,
  emptyLabel = NO_VALUE_LABEL,
): string {
  const dimension = findDimension(dimensions, ref)
  const isEmpty = value === undefined || value === null || value === ''
  if (isEmpty && dimension?.labelFrom) return emptyLabel
  if (dimension?.labelFor) return dimension.labelFor(value ?? null)
  if (isEmpty) return emptyLabel
  const { grain } = splitGrain(ref)
  if (grain) return bucketLabel(value, grain)
  // Values are texts here, so "true" is looked up as a key; a text other than the two is shown as
  // it is.
  if (dimension?.kind === 'boolean') return { true: 'Yes', false: 'No' }[value] ?? value
  return value
}
