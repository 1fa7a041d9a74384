/*
 * Names groups in words and keeps groups of the same name apart. disambiguateLabels first gives
 * each group its plain label, then looks for labels that occur more than once and adds the text of
 * an attribute to them, or a number where no attribute serves.
 */
import { dimensionLabel, valueLabel } from './dimensions'
import type { DrillAttribute } from './drill-state'
import { groupValue } from './groups'
import type { DimensionRef, DrillDimension, GroupValues } from './question'

/** What an attribute says of a group whose rows disagree. */
export const SEVERAL = 'Several'

interface LabelledGroup {
  readonly key: string
  readonly groups: GroupValues
}

interface LabelOptions {
  readonly emptyLabel?: string
  /** Tell groups apart that have the same name. */
  readonly attributes?: readonly Pick<DrillAttribute, 'read'>[]
}

/**
 * The first attribute that serves wins, so their order matters. One group without a text, or whose
 * rows disagree, rules an attribute out for all the groups that are alike.
 */
function attributeTexts(
  groups: readonly LabelledGroup[],
  attributes: readonly Pick<DrillAttribute, 'read'>[],
): readonly string[] | undefined {
  for (const attribute of attributes) {
    const texts = groups.map((group) => attribute.read(group.groups) ?? '')
    if (texts.every((text) => text !== '' && text !== SEVERAL) && new Set(texts).size > 1) return texts
  }
  return undefined
}

/** The labels of one level's groups, by their keys. No two groups look the same. */
export function disambiguateLabels(
  rows: readonly LabelledGroup[],
  ref: DimensionRef,
  dimensions: readonly DrillDimension[],
  { emptyLabel, attributes = [] }: LabelOptions = {},
): ReadonlyMap<string, string> {
  const labels = new Map(
    rows.map(({ key, groups }) => [key, valueLabel(dimensions, ref, groupValue(groups, ref), emptyLabel)]),
  )
  // The grouping is complete before the loop starts, so changing labels inside it can't move a
  // group.
  for (const [label, alike] of Map.groupBy(rows, ({ key }) => labels.get(key) ?? '')) {
    if (alike.length < 2) continue
    const texts = attributeTexts(alike, attributes)
    for (const [at, { key }] of alike.entries()) {
      // Two groups called "Anna" become "Anna · Rome" and "Anna · Oslo" by their city, or else
      // "Anna (1)" and "Anna (2)" in the order of the rows.
      labels.set(key, texts ? `${label} · ${texts[at]}` : `${label} (${at + 1})`)
    }
  }
  return labels
}

/** "Status: Open". */
export const groupTitle = (
  dimensions: readonly DrillDimension[],
  { dim, value }: { readonly dim: DimensionRef; readonly value: string | null },
  emptyLabel?: string,
): string => `${dimensionLabel(dimensions, dim)}: ${valueLabel(dimensions, dim, value, emptyLabel)}`
