import { labelOr } from '@quendal/kit/format/labels'
import { paragraphs, tableInWords } from '@quendal/rich-content/artifacts/markdown-parts'
import { type ChartSpec, normalizeChart } from '@quendal/rich-content/figures/chart-spec'
import type { Fields } from '@quendal/rich-content/written-fields'
import { shownText } from '../shown-text'

/** The numbers behind a chart, as a table below its title. */
export function numbersInWords({ title = '', caption = '', data, xKey, series, pie }: ChartSpec): string {
  const columns = pie
    ? [pie.labelKey, pie.valueKey].map((key) => ({ key, label: key }))
    : [{ key: xKey, label: xKey }, ...series]
  const heads = columns.map(({ key, label }) => labelOr(label, key))
  const rows = data.map((row) => columns.map(({ key }) => shownText(row[key])))
  return paragraphs([title && `**${title}**`, tableInWords([heads, ...rows]), caption])
}

export function chartInWords(value: Fields): string | undefined {
  const chart = normalizeChart(value)
  return 'error' in chart ? undefined : numbersInWords(chart)
}
