/*
 * Takes a chart from its source text to a ChartSpec or ChartError, by way of plain JSON that
 * callers can also have alone.
 */
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import type { ChartSpec } from './chart-spec'
import { type ChartError, normalizeChart } from './normalize'

const FENCE_LANGUAGES = ['', 'json', 'chart']

/** The chart's JSON, also from within a fence. */
export function readChartJson(source: string): unknown {
  const text = source.trim()
  const fence = parseSoleFence(text)
  // A fence in another language isn't unwrapped; the whole text then goes to the JSON reader.
  const json = fence && FENCE_LANGUAGES.includes(fence.lang.toLowerCase()) ? fence.body.trim() : text
  return parseWrittenJson(json)
}

export const parseChartSource = (source: string): ChartSpec | ChartError => normalizeChart(readChartJson(source))
