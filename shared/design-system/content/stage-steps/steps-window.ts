/** A stage by its place, or a run of hidden ones. */
type ShownEntry = number | { readonly from: number; readonly to: number }

const FEWEST = 5

/** What a row of at most so many entries shows: the first and the last stage, and those around the centre. */
export function stepsWindow(count: number, centre: number, maxVisible?: number): ShownEntry[] {
  const stages = (from: number, to: number) => Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => from + i)
  const last = count - 1
  const most = Number.isFinite(maxVisible) ? Math.max(FEWEST, Math.trunc(maxVisible ?? 0)) : count
  if (count <= most) return stages(0, last)

  const middle = Math.min(last, Math.max(0, Math.trunc(centre) || 0))
  const width = most - 4
  const start = Math.max(1, Math.min(last - width, middle - Math.floor((width - 1) / 2)))
  const end = start + width - 1
  const run = (from: number, to: number) => (from <= to ? [{ from, to }] : [])
  return [0, ...run(1, start - 1), ...stages(start, end), ...run(end + 1, last - 1), last]
}
