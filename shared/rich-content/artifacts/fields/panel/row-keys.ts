import { useState } from 'react'
import type { ControlRow } from '../../editors/definition'

interface KeyedRows {
  readonly rows: readonly ControlRow[]
  readonly keys: readonly number[]
}

/** What the row says. Its place in the text changes when others come and go. */
const writtenRow = (row: ControlRow) =>
  JSON.stringify(row, (name, value: unknown) => (name === 'source' || name === 'from' ? undefined : value))

/**
 * Gives each row the key that it had in an earlier reading of the text. Rows have no names of their own, so those that say
 * the same are one, and of the others those that follow each other in the same order.
 */
export function keyRows(before: KeyedRows, rows: readonly ControlRow[]): KeyedRows {
  const free = new Map<string, number[]>()
  const [written, writtenBefore] = [rows.map(writtenRow), before.rows.map(writtenRow)]
  const keys: (number | undefined)[] = rows.map(() => undefined)
  const isFree = before.keys.map(() => true)
  const take = (index: number, other: number) => {
    keys[index] = before.keys[other]
    isFree[other] = false
  }
  // First those that haven't moved, so that of several alike each stays what it is.
  for (const [index, row] of written.entries()) if (row === writtenBefore[index]) take(index, index)
  for (const [other, row] of writtenBefore.entries()) {
    if (isFree[other]) free.set(row, [...(free.get(row) ?? []), other])
  }
  for (const [index, row] of written.entries()) {
    const other = keys[index] === undefined ? free.get(row)?.shift() : undefined
    if (other !== undefined) take(index, other)
  }
  const changed = before.keys.flatMap((_, other) => (isFree[other] ? [other] : []))
  let next = Math.max(-1, ...before.keys) + 1
  for (const index of rows.keys()) {
    if (keys[index] !== undefined) continue
    const other = changed.shift()
    if (other === undefined) keys[index] = next++
    else take(index, other)
  }
  return { rows, keys: keys.map((key) => key ?? next++) }
}

const NONE: KeyedRows = { rows: [], keys: [] }

/** A key for each row, with which its fields stay beside it when somebody else adds, moves or removes rows. */
export function useRowKeys(rows: readonly ControlRow[]): readonly number[] {
  const [last, setLast] = useState(() => keyRows(NONE, rows))
  // The list is a new one at each draw, its rows only when the text has changed.
  if (rows.length === last.rows.length && rows.every((row, index) => row === last.rows[index])) return last.keys
  const next = keyRows(last, rows)
  setLast(next)
  return next.keys
}
