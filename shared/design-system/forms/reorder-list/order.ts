/** The order with one id at another place, counted without it. */
export function moveId(ids: readonly string[], id: string, index: number): string[] {
  if (!ids.includes(id)) return [...ids]
  const others = ids.filter((other) => other !== id)
  return others.toSpliced(Math.max(0, Math.min(others.length, index)), 0, id)
}

/** Where a row would land that was moved so far, by the vertical centres of all rows. */
export function targetIndex(centres: readonly number[], dragged: number, dy: number): number {
  const centre = (centres[dragged] ?? 0) + dy
  return centres.filter((other, index) => index !== dragged && other < centre).length
}
