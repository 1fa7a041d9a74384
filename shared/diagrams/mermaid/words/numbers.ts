import { paragraphs, tableInWords } from '@quendal/rich-content/artifacts/markdown-parts'
import { labelWords } from './label-words'

const tableBelow = (title: string, rows: readonly (readonly string[])[]) =>
  paragraphs([title && `**${title}**`, tableInWords(rows)])

export function slicesInWords(lines: readonly string[], title: string): string {
  const slices = lines.flatMap((line) => {
    const end = line.lastIndexOf(':')
    return end === -1 ? [] : [[line.slice(0, end), line.slice(end + 1)].map(labelWords)]
  })
  return tableBelow(title, [['Label', 'Value'], ...slices])
}

const AXIS_OR_SERIES = /^\s*(x-axis|y-axis|bar|line)\b\s*("[^"]*"|[^[\d]*?)?\s*(?:\[([^\]]*)\]|[\d.-]+\s*-->.*)?\s*$/

/** Bars and lines above the same names. */
export function barsInWords(lines: readonly string[], title: string): string {
  const read = lines.flatMap((line) => {
    const [, part = '', name = '', cells] = AXIS_OR_SERIES.exec(line) ?? []
    return part ? [{ part, name: labelWords(name), cells: cells?.split(',').map(labelWords) }] : []
  })
  const [x, y] = ['x-axis', 'y-axis'].map((axis) => read.find(({ part }) => part === axis))
  const series = read.filter(({ part }) => part === 'bar' || part === 'line')
  const heads = series.map(({ name }, place) => name || (place === 0 && y?.name) || `Series ${place + 1}`)
  const count = Math.max(x?.cells?.length ?? 0, ...series.map(({ cells = [] }) => cells.length))
  const rows = Array.from({ length: count }, (_, place) => [
    x?.cells?.[place] ?? String(place + 1),
    ...series.map(({ cells }) => cells?.[place] ?? ''),
  ])
  return tableBelow(title, [[x?.name ?? '', ...heads], ...rows])
}

export const flowsInWords = (lines: readonly string[], title: string): string =>
  tableBelow(title, [['From', 'To', 'Value'], ...lines.map((line) => line.split(',').map(labelWords))])

const NAMED = /([\w-]+)(?:\["?([^\]"]*)"?\])?(?:\s*\{([^}]*)\})?/g

/** The values of each curve, which its drawing only shows by their distance. */
export function curvesInWords(lines: readonly string[], title: string): string {
  const named = (part: string) =>
    lines.flatMap((line) => {
      const written = new RegExp(`^\\s*${part}\\s+(.*)$`).exec(line)?.[1] ?? ''
      return [...written.matchAll(NAMED)].map(([, id = '', name = '', values = '']) => ({
        id,
        name: labelWords(name) || id,
        values: values.split(',').map((value) => value.split(':').map(labelWords)),
      }))
    })
  const curves = named('curve')
  const rows = named('axis').map(({ id, name }, place) => [
    name,
    // Each value stands in its axis' place, or behind the axis' name.
    ...curves.map(({ values }) => values.find(([axis]) => axis === id)?.[1] ?? values[place]?.at(-1) ?? ''),
  ])
  return tableBelow(title, [['', ...curves.map(({ name }) => name)], ...rows])
}
