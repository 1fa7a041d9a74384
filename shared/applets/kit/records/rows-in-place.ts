import { afterThose } from '@quendal/records-ui/record-entry/after-those'
import { useState } from 'react'
import type { TableRow } from './rows-table'

const idOf = ({ _id }: TableRow) => _id

/** Rows to choose from, as they come: sources often name the newest first, and the list may be open. */
export function useRowsInPlace<Row extends TableRow>(rows: readonly Row[], isRead = true): readonly Row[] {
  const [last, setLast] = useState({ read: rows, inPlace: rows })
  if (!isRead || last.read === rows) return last.inPlace
  const inPlace = afterThose(last.inPlace, rows, idOf)
  setLast({ read: rows, inPlace })
  return inPlace
}
