import { parseJson } from '@quendal/kit/parse-json'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import type { ChartSpec } from './chart-spec'
import { type ChartError, normalizeChart } from './normalize'

const FENCE_LANGUAGES = ['', 'json', 'chart']

/** The chart's JSON, also from within a fence, and with commas after the last item, as models like to write them. */
export function readChartJson(source: string): unknown {
  const text = source.trim()
  const fence = parseSoleFence(text)
  const json = fence && FENCE_LANGUAGES.includes(fence.lang.toLowerCase()) ? fence.body.trim() : text
  return parseJson(json) ?? parseJson(json.replaceAll(/,(?=\s*[}\]])/g, ''))
}

export const parseChartSource = (source: string): ChartSpec | ChartError => normalizeChart(readChartJson(source))
