/** What a list shows already stays in its place: a new record must not come under a press that was meant for another. */
export function afterThose<Row>(
  shown: readonly Row[],
  read: readonly Row[],
  idOf: (row: Row) => string,
): readonly Row[] {
  const places = new Map(shown.map((row, place) => [idOf(row), place]))
  const placeOf = (row: Row) => places.get(idOf(row)) ?? shown.length
  return read.toSorted((one, other) => placeOf(one) - placeOf(other))
}
