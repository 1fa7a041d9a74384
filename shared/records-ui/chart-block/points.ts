import { numberOr } from '@quendal/data/stored-values'
import type { Measure } from '@quendal/data/types'
import type { ChartPoint } from '@quendal/diagrams/charts/points'
import { capitalize } from '@quendal/kit/capitalize'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { metricNameOf } from '@quendal/records'
import { type BlockRow, type MetricBlock, measuresOf, rowsOf } from './block'
import { type GroupWords, groupLabel } from './groups'
import type { FieldLabel } from './measures'
import { bucketLabel, shiftedBucketStart } from './windows'

export const PRIOR_SERIES = 'prior'

export interface BlockPoint extends ChartPoint {
  readonly priorValue?: number
  readonly changePct?: number
}

interface PointWords {
  readonly wordsOf: GroupWords
  readonly labelOf: FieldLabel
}

/** The key under which an answer carries the start of each bucket. */
export const bucketKeyOf = ({ bucket }: MetricBlock) => (bucket?.key ? `${bucket.key}_${bucket.by}` : undefined)

function comparedLabel(block: MetricBlock, row: BlockRow): string | undefined {
  const { compare, bucket } = block
  if (!compare?.window || !bucket || row.position === undefined) return undefined
  const count = compare.bucket_count ?? Number.POSITIVE_INFINITY
  const start = shiftedBucketStart(compare.window.from, bucket.by, compare.week_start, row.position)
  return row.position < count && start ? bucketLabel(start, bucket.by) : `${capitalize(bucket.by)} ${row.position + 1}`
}

function labelOfRow(block: MetricBlock, row: BlockRow, { wordsOf, labelOf }: PointWords): string {
  const start = bucketKeyOf(block)
  const withBuckets: GroupWords = (key, value) =>
    key === start && block.bucket && typeof value === 'string'
      ? bucketLabel(value, block.bucket.by)
      : wordsOf(key, value)
  const words = (groups: BlockRow['groups']) => groupLabel(groups, withBuckets, labelOf)
  if (Object.keys(row.groups).length > 0) return words(row.groups)
  const compared = comparedLabel(block, row)
  if (compared !== undefined) return compared
  return Object.keys(row.priorGroups).length > 0 ? words(row.priorGroups) : 'All records'
}

const numberIn = (record: Readonly<Record<string, unknown>>, key: string) => numberOr(ownValue(record, key), undefined)

/** What is drawn for each row of the answer. */
export function pointsOf(block: MetricBlock, words: PointWords, measures: readonly Measure[]): BlockPoint[] {
  if (block.kind === 'stuck') return []
  const [main = { op: 'count' }] = measuresOf(block)
  const mainKey = metricNameOf(main)
  return rowsOf(block).map((row): BlockPoint => {
    const priorValue = numberIn(row.priorMeasures, mainKey) ?? 0
    const delta = ownValue(row.delta, mainKey) as { change_pct?: unknown } | undefined
    const further = measures.flatMap((measure) => {
      const key = metricNameOf(measure)
      const value = numberIn(row.measures, key)
      return value === undefined ? [] : [[key, value] as const]
    })
    return {
      label: labelOfRow(block, row, words),
      groups: row.groups,
      values: Object.fromEntries([
        ...(block.compare ? [[PRIOR_SERIES, priorValue] as const] : further),
        [mainKey, numberIn(row.measures, mainKey) ?? 0],
      ]),
      n: row.count,
      ...(block.compare && {
        priorValue,
        ...(isFiniteNumber(delta?.change_pct) && { changePct: delta.change_pct }),
      }),
    }
  })
}
