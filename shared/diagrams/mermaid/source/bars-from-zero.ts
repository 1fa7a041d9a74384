import { mapBodyLines } from './front-matter'

const AXIS = /^(\s*y-axis\b(?:(?!-->).)*?)\s*$/m
const SERIES = /^\s*(?:bar|line)\b[^[\n]*\[([^\]\n]*)\]/gm
const BARS = /^\s*bar\b/m

/**
 * Without a range, the axis begins at the smallest value. That one's bar has then no height at all, and the others seem
 * many times as large as they are.
 */
export function withBarsFromZero(source: string): string {
  const hasRange = /^\s*y-axis\b.*-->/m.test(source)
  if (hasRange || !BARS.test(source)) return source
  const values = [...source.matchAll(SERIES)].flatMap(([, series = '']) => series.split(',').map(Number))
  const most = Math.max(...values)
  if (!(most > 0 && Math.min(...values) > 0)) return source
  const range = `0 --> ${most}`
  if (!AXIS.test(source)) return `${source.trimEnd()}\ny-axis ${range}`
  return mapBodyLines(source, (line) => line.replace(AXIS, `$1 ${range}`))
}
