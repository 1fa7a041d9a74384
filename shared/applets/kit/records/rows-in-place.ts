import { afterThose } from '@quendal/records-ui/record-entry/after-those'
import { useState } from 'react'
import type { TableRow } from './rows-table'

const idOf = ({ _id }: TableRow) => _id

/**
 * Rows to choose from, in the places where the person sees them: sources often name the newest first, and the list may be open.
 * Another occasion is that the person opens it anew, or asks for other rows. They then come as they are given.
 */
export function useRowsInPlace<Row extends TableRow>(rows: readonly Row[], occasion: string): readonly Row[] {
  const [last, setLast] = useState({ given: rows, inPlace: rows, occasion })
  const isAnew = last.occasion !== occasion
  if (last.given === rows && !isAnew) return last.inPlace
  const inPlace = isAnew ? rows : afterThose(last.inPlace, rows, idOf)
  setLast({ given: rows, inPlace, occasion })
  return inPlace
}
