// Changes of one value or list in the latest reading of a block, by somebody who saw an earlier one.
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ControlModel, type ControlRow, isNumberText, rowsAt, shownText } from '../editors/definition'
import { moveRowToList, moveRowToParent } from '../editors/row-moves'

/** Where a value stands in the model: the keys of fields, columns and lists, and the positions of rows. */
export type ControlPlace = readonly (string | number)[]

/** The list under a key of one row of another list. */
export type ChildList = readonly [list: string, parent: number, key: string]

/** In place of a changed model: what was to be changed is no longer what was shown. */
export const STALE = Symbol('stale')

/** Rows may stand elsewhere in the text when others have come and gone. */
const isPlaceInText = (key: string) => key === 'source' || key === 'from'

/** Whether the two read as one value. Spaces at the ends don't count, nor how a number is written. */
export function isSameValue(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((row, index) => isSameValue(row, other[index]))
  }
  if (isRecord(one) && isRecord(other)) {
    const keys = new Set([...Object.keys(one), ...Object.keys(other)])
    return [...keys].every((key) => isPlaceInText(key) || isSameValue(ownValue(one, key), ownValue(other, key)))
  }
  const [text, otherText] = [shownText(one).trim(), shownText(other).trim()]
  if (text === otherText) return true
  return isNumberText(text) && isNumberText(otherText) && Number(text) === Number(otherText)
}

/** Where the row stands now that was shown at the index; -1 when that can't be told. */
function presentIndex(latest: readonly ControlRow[], shown: readonly ControlRow[], index: number): number {
  const row = shown[index]
  if (!row) return -1
  if (latest[index] && isSameValue(latest[index], row)) return index
  const alike = latest.flatMap((other, at) => (isSameValue(other, row) ? [at] : []))
  if (alike.length > 0) return alike.length === 1 ? (alike[0] ?? -1) : -1
  // Another value of the same row has changed.
  return latest.length === shown.length ? index : -1
}

type Change = (latest: unknown, shown: unknown) => unknown

/** The latest value with a change at the place, where other rows may stand by now. */
function changeAt(latest: unknown, shown: unknown, place: ControlPlace, change: Change): unknown {
  const [step, ...rest] = place
  if (step === undefined) return change(latest, shown)
  if (typeof step === 'number') {
    if (!Array.isArray(latest) || !Array.isArray(shown)) return STALE
    const index = presentIndex(latest, shown, step)
    const row = index === -1 ? STALE : changeAt(latest[index], shown[step], rest, change)
    return row === STALE ? STALE : latest.with(index, row)
  }
  if (!isRecord(latest) || !isRecord(shown)) return STALE
  const value = changeAt(ownValue(latest, step), ownValue(shown, step), rest, change)
  return value === STALE ? STALE : { ...latest, [step]: value }
}

/** Changes the latest model, unless what was to be changed is no longer what was shown. */
export type ModelChange = (latest: ControlModel, shown: ControlModel) => ControlModel | typeof STALE

const changing =
  (place: ControlPlace, change: Change): ModelChange =>
  (latest, shown) =>
    changeAt(latest, shown, place, change) as ControlModel | typeof STALE

export const settingAt = (place: ControlPlace, value: unknown): ModelChange =>
  changing(place, (latest, shown) => (isSameValue(latest, shown) || isSameValue(latest, value) ? value : STALE))

/**
 * Sets a value that was made from what was drawn. A new list holds the rows as they were drawn, and so nothing may have been
 * written to them since.
 */
export const settingFrom =
  (drawn: ControlModel, place: ControlPlace, value: unknown): ModelChange =>
  (latest, shown) =>
    settingAt(place, value)(latest, typeof value === 'object' ? drawn : shown)

/** Sets every entry in which the new model differs from the drawn one that it was made from. */
export const settingAll =
  (drawn: ControlModel, next: ControlModel): ModelChange =>
  (latest, shown) =>
    Object.entries(next).reduce<ControlModel | typeof STALE>((changed, [key, value]) => {
      if (changed === STALE || value === ownValue(drawn, key)) return changed
      return settingFrom(drawn, [key], value)(changed, shown)
    }, latest)

type Rows = readonly ControlRow[]

const rowsOf = (value: unknown): Rows => (Array.isArray(value) ? value : [])

/** Adds a row at the end of the list. */
export const addingRow = (list: ControlPlace, newRow: (rows: Rows) => ControlRow): ModelChange =>
  changing(list, (latest) => [...rowsOf(latest), newRow(rowsOf(latest))])

const changingRow = (list: ControlPlace, index: number, change: (rows: Rows, present: number) => Rows): ModelChange =>
  changing(list, (latest, shown) => {
    const present = presentIndex(rowsOf(latest), rowsOf(shown), index)
    return present === -1 ? STALE : change(rowsOf(latest), present)
  })

export const removingRow = (list: ControlPlace, index: number): ModelChange =>
  changingRow(list, index, (rows, present) => rows.toSpliced(present, 1))

/** Swaps the row with its neighbour. */
export const shiftingRow = (list: ControlPlace, index: number, by: 1 | -1): ModelChange =>
  changingRow(list, index, (rows, present) => {
    const [row, neighbour] = [rows[present], rows[present + by]]
    return row && neighbour ? rows.with(present, neighbour).with(present + by, row) : rows
  })

/** Moves the row to the end of another list. */
export const movingToList =
  (list: string, index: number, target: string): ModelChange =>
  (latest, shown) => {
    const present = presentIndex(rowsAt(latest, list), rowsAt(shown, list), index)
    return present === -1 ? STALE : moveRowToList(latest, list, present, target)
  }

/** Moves a row of the list inside one row to the end of the same list inside another. */
export const movingToParent = ([list, parent, key]: ChildList, index: number, target: number): ModelChange =>
  changing([list], (latest, shown) => {
    const [rows, shownRows] = [rowsOf(latest), rowsOf(shown)]
    const [from, to] = [presentIndex(rows, shownRows, parent), presentIndex(rows, shownRows, target)]
    const child = presentIndex(rowsAt(rows[from] ?? {}, key), rowsAt(shownRows[parent] ?? {}, key), index)
    return child === -1 || to === -1 ? STALE : moveRowToParent(rows, key, from, child, to)
  })
