/*
 * Computes measures over a chosen set of rows. Rows are read once into RowValues, and a set is a
 * list of places in them, so many groups can share the same values without copying rows.
 * measurePlaces looks up each key, has measured pick the operation and the cells that are present,
 * and returns the results beside counts of the rows without a value.
 */
import { cellText } from '@quendal/design-system/rows/cell-text'
import { isAbsent } from './column-kind'
import type { DrillMeasure } from './question'
import { type DrillModel, type RowValues, readRows } from './row-values'

/** Places of rows. */
export type Places = readonly number[]

/** Rows, and the places of those that count. */
export interface CountedRows {
  readonly values: RowValues
  readonly places: Places
}

interface MeasuredRows {
  readonly measures: Readonly<Record<string, number | null>>
  /** How many of the rows have no value for the measure. */
  readonly unknown: Readonly<Record<string, number>>
}

/**
 * Without an operation, the key "count" counts rows and any other key adds up.
 */
const measureOp = ({ key, op }: Pick<DrillMeasure, 'key' | 'op'>): NonNullable<DrillMeasure['op']> =>
  op ?? (key === 'count' ? 'count' : 'sum')

interface Measured {
  readonly value: number | null
  readonly unknown: number
}

function reduced(numbers: readonly number[], op: 'sum' | 'avg' | 'min' | 'max' | 'span'): number | null {
  // No numbers give null rather than 0, so "nothing known" differs from a sum of zero. It also
  // keeps the reductions below, which have no starting value, from throwing.
  if (numbers.length === 0) return null
  const sum = () => numbers.reduce((total, number) => total + number, 0)
  // Spreading so many numbers into one call would overflow the stack.
  const least = () => numbers.reduce((one, other) => Math.min(one, other))
  const greatest = () => numbers.reduce((one, other) => Math.max(one, other))
  switch (op) {
    case 'sum':
      return sum()
    case 'avg':
      return sum() / numbers.length
    case 'min':
      return least()
    case 'max':
      return greatest()
    case 'span':
      return greatest() - least()
  }
}

function measured(values: RowValues, places: Places, measure: DrillMeasure): Measured {
  const field = measure.of ?? measure.key
  const op = measureOp(measure)
  // Counts rows whatever their cells hold, so nothing can be unknown.
  if (op === 'count') return { value: places.length, unknown: 0 }
  // Cells count as the same when their text is the same, and absent ones aren't counted as a
  // value.
  if (op === 'count_distinct') {
    const cells = values.cells(field)
    const present = places.filter((place) => !isAbsent(cells[place]))
    return {
      value: new Set(present.map((place) => cellText(cells[place]))).size,
      unknown: places.length - present.length,
    }
  }
  const all = op === 'span' ? values.moments(field) : values.numbers(field)
  // Drops missing values but keeps zeros. An average therefore divides by the values present: 10,
  // nothing and 5 give 7.5.
  const present = places.flatMap((place) => all[place] ?? [])
  const unknown = places.length - present.length
  // One missing value is then enough to make the whole result null: 10, nothing and 5 give null
  // instead of a sum of 15, with 1 unknown either way.
  const isUnknown = measure.nulls === 'unknown' && unknown > 0 && op !== 'span'
  return { value: isUnknown ? null : reduced(present, op), unknown }
}

export function measurePlaces(
  values: RowValues,
  places: Places,
  keys: readonly string[],
  known: readonly DrillMeasure[],
): MeasuredRows {
  // A key without a known measure is left out of both records, rather than set to null.
  const answers = keys.flatMap((key) => {
    const measure = known.find((one) => one.key === key)
    return measure ? [[key, measured(values, places, measure)] as const] : []
  })
  return {
    measures: Object.fromEntries(answers.map(([key, { value }]) => [key, value])),
    unknown: Object.fromEntries(answers.map(([key, { unknown }]) => [key, unknown])),
  }
}

/** The measures of rows taken together; null for what none of them has. */
export const measureValues = <Row>(
  rows: readonly Row[],
  keys: readonly string[],
  model: DrillModel<Row>,
): Readonly<Record<string, number | null>> =>
  measurePlaces(readRows(rows, model), [...rows.keys()], keys, model.measures).measures
