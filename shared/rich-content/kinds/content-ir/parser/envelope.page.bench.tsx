/*
 * Measures whether the time to build an envelope grows in step with the number of values in one
 * field, and counts how often schemas are asked for when an envelope of the same text is handed
 * in.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import type { KindSchema } from '../schema'
import { buildIrEnvelope } from './build-envelope'

const CHART: KindSchema = { kind: 'chart', fields: { title: { type: 'string' }, data: { type: 'json' } } }

const chartWith = (count: number) =>
  JSON.stringify({ __kind: 'chart', title: 'Sales', data: Array.from({ length: count }, (_, index) => index) })

benchmark('The envelope of a chart', async (row) => {
  let asked = 0
  const schemas = {
    get(kind: string) {
      asked++
      return kind === 'chart' ? CHART : undefined
    },
  }
  const [text, longer] = [chartWith(10_000), chartWith(20_000)]
  const once = await timeOf(() => buildIrEnvelope(text, { schemas }), 15)
  const twice = await timeOf(() => buildIrEnvelope(longer, { schemas }), 15)
  row('20,000 values in one field against 10,000', ratio(twice, once), 'about 2×')

  const existing = buildIrEnvelope(text, { schemas })
  // Set back to zero, because building `existing` has asked for schemas too.
  asked = 0
  buildIrEnvelope(text, { schemas, existing })
  row('schemas asked for when the text has not changed', asked, 0)
})
