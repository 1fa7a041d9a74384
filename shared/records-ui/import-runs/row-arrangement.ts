/** Which of the given rows an import writes. It stays as it is until the import is finished. */
export interface RowArrangement {
  /** The column whose repeats are combined into one row. */
  readonly combinedBy?: string
  /** The rows that are left out, by their place among all of them. */
  readonly leftOut: readonly number[]
  /** Only these are written, since they were refused before. The others still show how dates are to be read. */
  readonly again?: readonly number[]
  /** The linked column whose names fill the field that names a row. */
  readonly titleFromLink?: string | undefined
}

/** Tells of a place among all rows whether its row is written. */
export function isWrittenIn({ leftOut, again }: RowArrangement): (place: number) => boolean {
  const places = new Set(again ?? leftOut)
  return (place) => places.has(place) === (again !== undefined)
}

/** The places of the rows that are written, of which there are so many. */
export function writtenPlaces(arrangement: RowArrangement, count: number): readonly number[] {
  if (arrangement.again) return arrangement.again
  const isWritten = isWrittenIn(arrangement)
  const places: number[] = []
  for (let place = 0; places.length < count; place++) if (isWritten(place)) places.push(place)
  return places
}
