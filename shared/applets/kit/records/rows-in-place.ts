import { afterThose } from '@quendal/records-ui/record-entry/after-those'
import { useState } from 'react'
import type { TableRow } from './rows-table'

const idOf = ({ _id }: TableRow) => _id

interface Choosing {
  readonly isRead?: boolean
  /** Changes when the person opens the list anew, or asks for other rows. They then come as the source names them. */
  readonly occasion?: unknown
}

/** Rows to choose from, in the places where the person sees them: sources often name the newest first, and the list may be open. */
export function useRowsInPlace<Row extends TableRow>(
  rows: readonly Row[],
  { isRead = true, occasion }: Choosing = {},
): readonly Row[] {
  const [last, setLast] = useState({ read: rows, inPlace: rows, occasion })
  const isAnew = last.occasion !== occasion
  if (!isRead || (last.read === rows && !isAnew)) return last.inPlace
  const inPlace = isAnew ? rows : afterThose(last.inPlace, rows, idOf)
  setLast({ read: rows, inPlace, occasion })
  return inPlace
}
