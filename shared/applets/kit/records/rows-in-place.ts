import { afterThose } from '@quendal/records-ui/record-entry/after-those'
import { useState } from 'react'

/**
 * Rows to choose from, in the places where the person sees them: sources often name the newest first, and the list may be open.
 * Another occasion is that the person opens it anew, or asks for other rows. They then come as they are given.
 */
export function useRowsInPlace<Row>(
  rows: readonly Row[],
  occasion: string,
  idOf: (row: Row) => string,
): readonly Row[] {
  const [last, setLast] = useState({ rows, occasion })
  const isAnew = last.occasion !== occasion
  const inPlace = isAnew ? rows : afterThose(last.rows, rows, idOf)
  const idsOf = (all: readonly Row[]) => all.map(idOf).join()
  if (isAnew || idsOf(inPlace) !== idsOf(last.rows)) setLast({ rows: inPlace, occasion })
  return inPlace
}
