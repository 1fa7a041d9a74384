import { BLOCK_SAMPLES } from '@quendal/rich-content/artifacts/editors/testing/samples'
import type { Block } from '@quendal/rich-content/block'
import { DIRECTIVE_LIKE_TYPES } from '@quendal/rich-content/renderer/dispatch/directive-rule'
import { FIXED_TYPE_OF_BLOCK } from '@quendal/rich-content/renderer/presentation/table'
import { MAPS } from './maps'

const code = (language: string, content: string): Block => ({ type: 'code', language, content })
const json = (value: unknown) => JSON.stringify(value, null, 2)

const PYTHON = `    # Indented on purpose.
    for berth in harbour.berths:
        if berth.is_free and berth.depth > boat.draught:
            return berth`

const TABLE = `| Day | High | Low |
| --- | ---: | ---: |
| Monday | 4.1 m | 0.7 m |
| Tuesday | 3.9 m | 0.9 m |`

const SVG =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 40"><path d="M0 30q15-25 30 0t30 0 30 0 30 0v10H0z" fill="#0284c7"/></svg>'

const GROUPS: Readonly<Record<string, readonly Block[]>> = {
  Text: [
    { type: 'text', content: 'High tide is at **four**. Bring [a rope](https://ardmore.example).' },
    { type: 'accent-divider' },
    { type: 'heavy-divider' },
  ],
  'Pictures and tables': [
    { type: 'image', src: `data:image/svg+xml,${encodeURIComponent(SVG)}`, alt: 'Waves' },
    { type: 'table', content: TABLE },
    { type: 'tree', content: 'harbour/\n├── berths.md\n└── tides/\n    └── 2025.csv' },
    { type: 'markdown_stream', content: 'A value that is **markdown**.' },
    { type: 'audiocite', content: 'and then the wind turned', metadata: { start: '75', end: '92' } },
  ],
  Code: [
    code('python', PYTHON),
    code('bash', 'npm start'),
    code('diff', '-high: 4.1\n+high: 4.3'),
    code('json', '{"station": "Ardmore", "high": 4.1}'),
    code('yaml', 'station: Ardmore\nhigh: 4.1'),
    code('toml', 'station = "Ardmore"\nhigh = 4.1'),
    code('xml', '<tide station="Ardmore" high="4.1"/>'),
    code('csv', 'day,high\nMonday,4.1\nTuesday,3.9'),
    code('markdown', '# Tides\n\nHigh at **four**.'),
    code('html', '<h1>Tides</h1>'),
    code('tsx', 'export const Tide = () => <output>4.1 m</output>'),
    code('text', String.raw`$$ h = a \cos(\omega t) $$`),
    {
      type: 'search_replace',
      serverData: { search: 'const high = 4.1', replace: 'const high = 4.3' },
      metadata: { language: 'typescript' },
    },
  ],
  Values: [
    code('json', json({ __kind: 'cooking_recipe', title: 'Caldo verde', ingredients: ['kale', 'potatoes'] })),
    code('json', json({ __kind: 'quiz_set', title: 'Rivers', questions: [{ question: 'Which is the longest?' }] })),
    code('json', '{"__kind": "quiz_set", "title": "Cut off in the mid'),
    {
      ...code('json', json({ berth: 12, free: true })),
      metadata: { structured_answer: true },
    },
    { type: 'generic_structured', content: json({ berth: 12, free: true }) },
    { type: 'visual_map', content: json(MAPS.workflow) },
    { type: 'list_change_proposal', serverData: { list: 'Berths', add: ['13', '14'] } },
  ],
  'Artifacts and diagrams': [
    { type: 'mermaid', content: BLOCK_SAMPLES.mermaid ?? '' },
    {
      type: 'diagram',
      content: json({ nodes: [{ id: 'Order' }, { id: 'Paid' }], edges: [{ from: 'Order', to: 'Paid' }] }),
    },
    { type: 'svg', content: SVG },
    { type: 'chart', content: BLOCK_SAMPLES.chart ?? '' },
    { type: 'comparison_table', content: BLOCK_SAMPLES.comparison_table ?? '' },
    { type: 'decision_tree', content: BLOCK_SAMPLES.decision_tree ?? '' },
    { type: 'progress_tracker', content: BLOCK_SAMPLES.progress_tracker ?? '' },
    { type: 'tasks', content: BLOCK_SAMPLES.tasks ?? '' },
    { type: 'stats', content: BLOCK_SAMPLES.stats ?? '' },
    { type: 'map', content: BLOCK_SAMPLES.map ?? '' },
  ],
  'Agents at work': [
    { type: 'reasoning', content: 'The tide turns at four, so the boat has to leave by three.' },
    { type: 'consolidated_reasoning', metadata: { reasoningTexts: ['First the tide.', 'Then the wind.'] } },
    { type: 'protocol', content: 'step 2 of 3', metadata: { protocolTag: 'plan' } },
    {
      type: 'decision',
      content: '<option label="Early">Before noon</option><option label="Late"/>',
      metadata: { decision: { prompt: 'When do you want to leave?' } },
    },
    { type: 'search_results', serverData: { query: 'tides', found: 3 } },
    { type: 'orvek', content: json({ __kind: 'directive_v1_create_task', items: [{ title: 'Bring a rope' }] }) },
    { type: 'directive_receipt', serverData: { status: 'applied', detail: 'Berth 12 is booked' } },
  ],
}

const shown = new Set(
  Object.values(GROUPS)
    .flat()
    .map(({ type }) => type),
)
const others = [...FIXED_TYPE_OF_BLOCK.keys(), ...DIRECTIVE_LIKE_TYPES].filter((type) => !shown.has(type))

/** Blocks of answers in groups. Together they have every type that the renderer knows. */
export const SAMPLE_BLOCKS: Readonly<Record<string, readonly Block[]>> = {
  ...GROUPS,
  'All others': others.map((type) => ({ type, content: `High tide is at **four**, says the ${type}.` })),
}
