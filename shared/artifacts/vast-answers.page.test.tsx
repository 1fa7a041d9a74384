// Drawings of more data than any screen can show. Without a bound each of them holds up the page for minutes.
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { stateKeepingHost } from '@quendal/rich-content/testing/state-keeping-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

beforeEach(() => void stateKeepingHost())

const many = <Item,>(count: number, item: (index: number) => Item) =>
  Array.from({ length: count }, (_, index) => item(index))
const rows = many(20_000, (index) => ({ label: `Row ${index}`, value: 1 + (index % 7) }))
const chart = (type: string) => ({ type, data: rows })
const columns = (cell: (index: number) => string) => `| ${many(3000, cell).join(' | ')} |`

test.for<[canvasType: string, raw: unknown, told: string]>([
  ['chart', chart('pie'), '19,961 more'],
  ['chart', chart('bar'), 'Shows 1,000 of 20,000 rows.'],
  ['chart', chart('line'), 'Shows 1,000 of 20,000 rows.'],
  ['chart', chart('scatter'), 'Shows 1,000 of 20,000 rows.'],
  ['map', { markers: many(20_000, (index) => ({ lat: index / 500, lng: 8 })) }, 'Shows 500 of 20,000 places.'],
  [
    'timeline',
    { title: 'Plan', periods: [{ period: 'One', events: many(20_000, (id) => ({ id, title: `Event ${id}` })) }] },
    'Shows 200 of 20,000 events.',
  ],
  [
    'table',
    [columns((index) => `C${index}`), columns(() => '---'), ...many(100, () => columns(String))].join('\n'),
    '+2900',
  ],
  [
    'comparison',
    {
      title: 'Boats',
      items: many(20_000, (index) => `Boat ${index}`),
      criteria: [{ name: 'Price', values: many(20_000, (index) => `$${index}`) }],
    },
    '200 of 20,000',
  ],
  ['stats', { stats: rows }, '200 of 20,000'],
  ['tasks', many(20_000, (index) => `- [ ] Task ${index}`).join('\n'), '500 of 20,000'],
  [
    'questionnaire',
    many(5000, (index) => `## Q${index + 1}: Sail?\nType: Radio\n- Yes\n- No\n`).join('\n'),
    '100 of 5,000',
  ],
  [
    'progress',
    { title: 'Plan', phases: [{ id: 'category-1', name: 'One', steps: many(20_000, () => ({ text: 'Go' })) }] },
    '200 of 20,000',
  ],
  ['structured_info', many(400, (index) => `**Part ${index}**\n- one\n`).join('\n'), '1,000 of 1,200'],
  ['troubleshooting', { title: 'Boat', issues: many(300, (index) => ({ symptom: `Leak ${index}` })) }, '200 of 300'],
  ['recipe', { title: 'Soup', ingredients: many(300, (index) => ({ item: `Leek ${index}` })) }, '200 of 300'],
  ['recipe', { title: 'Soup', instructions: many(300, (index) => `Stir ${index}`) }, '200 of 300'],
  ['resources', { title: 'Books', resources: many(600, (index) => ({ title: `Book ${index}` })) }, '500 of 600'],
  ['research', { title: 'Study', findings: many(300, (index) => `Finding ${index}`) }, '200 of 300'],
  ['flashcards', { flashcards: many(300, (index) => ({ front: `Q${index}`, back: `A${index}` })) }, '200 of 300'],
  [
    'diagram',
    {
      nodes: many(5000, (id) => ({ id: `n${id}` })),
      edges: many(4999, (id) => ({ source: `n${id}`, target: `n${id + 1}` })),
    },
    'Shows 1,000 of 5,000 boxes.',
  ],
])('a vast %s is drawn in part, and says so', async ([canvasType, raw, told]) => {
  await render(<ArtifactStageView canvasType={canvasType} raw={typeof raw === 'string' ? raw : JSON.stringify(raw)} />)
  // On a busy machine even the bounded part takes a while.
  await expect.element(page.getByText(told).first()).toBeInTheDocument()
})
