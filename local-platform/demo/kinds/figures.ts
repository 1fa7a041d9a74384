import { type DemoKind, listOf, NUMBER, schemaOf, TEXT } from './kind'

export const CHART: DemoKind = {
  kind: 'chart',
  label: 'Chart',
  metadata: { family: 'figures', loading_component: 'chart', presentation: { full_screen: true } },
  schema: schemaOf(
    'chart',
    { title: TEXT, type: { enum: ['bar', 'line', 'pie'] }, labels: listOf(TEXT), values: listOf(NUMBER) },
    ['labels', 'values'],
  ),
  sample: { __kind: 'chart', title: 'Orders', type: 'bar', labels: ['Mon', 'Tue', 'Wed'], values: [38, 52, 47] },
}

export const STATS: DemoKind = {
  kind: 'stats',
  label: 'Figures',
  metadata: { family: 'figures', loading_component: 'stat-grid', presentation: { title_fallback: 'none' } },
  schema: schemaOf(
    'stats',
    { items: listOf({ type: 'object', properties: { label: TEXT, value: NUMBER }, required: ['label', 'value'] }) },
    ['items'],
  ),
  sample: { __kind: 'stats', items: [{ label: 'Orders', value: 137 }] },
}
