import type { HoleBox, HoleView } from './views'

const NOTHING_SHOWS = 'path(evenodd, "M0 0Z")'
const SAME = 0.01

const isSame = (one: HoleBox, other: HoleBox) =>
  (['x', 'y', 'width', 'height'] as const).every((side) => Math.abs(one[side] - other[side]) <= SAME)

/** Both edges of the clip, and those of occluders between them, in their order. */
function cutsBetween(start: number, end: number, edges: readonly number[]): number[] {
  const inner = edges.filter((edge) => edge > start && edge < end)
  return [...new Set([start, ...inner, end])].toSorted((one, other) => one - other)
}

/** Cuts an element that fills a hole to the part of the hole that can be seen; nothing where that is all of it. */
export function holeClipPath({ rect, clip = rect, occluders = [] }: HoleView): string | undefined {
  const covers = occluders.filter(({ width, height }) => width > 0 && height > 0)
  if (covers.length === 0 && isSame(clip, rect)) return undefined
  if (clip.width === 0 || clip.height === 0) return NOTHING_SHOWS

  const columns = cutsBetween(
    clip.x,
    clip.x + clip.width,
    covers.flatMap(({ x, width }) => [x, x + width]),
  )
  const rows = cutsBetween(
    clip.y,
    clip.y + clip.height,
    covers.flatMap(({ y, height }) => [y, y + height]),
  )
  const isOpen = (x: number, y: number) =>
    !covers.some((cover) => x > cover.x && x < cover.x + cover.width && y > cover.y && y < cover.y + cover.height)
  const written = (value: number) => String(Math.round(value * 100) / 100)

  let path = ''
  for (const [row, top] of rows.slice(0, -1).entries()) {
    const bottom = rows[row + 1] ?? top
    let runStart: number | undefined
    for (const [column, left] of columns.entries()) {
      const right = columns[column + 1]
      const shows = right !== undefined && isOpen((left + right) / 2, (top + bottom) / 2)
      if (shows) runStart ??= left
      else if (runStart !== undefined) {
        const [x, y] = [written(runStart - rect.x), written(top - rect.y)]
        path += `M${x} ${y}H${written(left - rect.x)}V${written(bottom - rect.y)}H${x}Z`
        runStart = undefined
      }
    }
  }
  return path ? `path(evenodd, "${path}")` : NOTHING_SHOWS
}
