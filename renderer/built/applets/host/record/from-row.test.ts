import { expect, test } from 'vitest'
import { appletRecordFromRow } from './from-row'

const row = { id: 'a', organization_id: 'org', files: { 'app.tsx': 'x' }, entry: 'app.tsx' }
const plain = {
  id: 'a',
  version: 1,
  organizationId: 'org',
  slug: 'a',
  published: false,
  files: { 'app.tsx': 'x' },
  entry: 'app.tsx',
  scope: {},
  pages: [],
  mandates: [],
  sources: [],
  parentId: null,
  surfaceName: 'applets/a',
  layout: null,
}

test.for<[string, object, object]>([
  ['what is not said has its usual value', {}, {}],
  [
    'texts, files, scope and jobs that are none are left out',
    {
      slug: 7,
      version: '3',
      status: 'published',
      files: { 'app.tsx': 'x', 'b.tsx': 1 },
      scope: { entries: ['charts', 2], globals: ['fetch'] },
      mandates: [{ alias: 'note', key: 'orders.note' }, { alias: 'x' }, null],
    },
    { published: true, scope: { entries: ['charts'] }, mandates: [{ alias: 'note', key: 'orders.note' }] },
  ],
  [
    'pages have a file or a space, and a title',
    {
      pages: [
        { path: '/', file: 'home.tsx', title: 'Desk' },
        { path: '/to-pack', file: 'p.tsx', parent: '/' },
        { path: '/s', space: 's1' },
        { path: '/x' },
        { file: 'y.tsx' },
      ],
    },
    {
      pages: [
        { path: '/', title: 'Desk', file: 'home.tsx' },
        { path: '/to-pack', title: 'To pack', file: 'p.tsx', parent: '/' },
        { path: '/s', title: 'S', file: '', space: 's1' },
      ],
    },
  ],
  [
    'a source is what its first fitting rule says, also under the name of an inherited member',
    {
      sources: [
        { alias: 'constructor', new_table: { name: 'Notes', fields: [] }, table_id: 't' },
        { alias: 'blank', new_table: { name: ' ', fields: [] }, entity: 'task' },
        { alias: 'orders', table_id: 't', organization_id: 'org', visitors: { rows: true }, extra: 1 },
        { alias: 'lost', table_id: 't' },
        { alias: 'recipes', kind: 'recipe', entity: 'other' },
        { alias: 'mine', entity: 'project', view: 'mine', organization_id: '' },
        { alias: 'all', entity: 'project', view: 'everything' },
        { entity: 'project' },
      ],
    },
    {
      sources: [
        { alias: 'constructor', new_table: { name: 'Notes', fields: [] } },
        { alias: 'blank', entity: 'task' },
        { alias: 'orders', table_id: 't', organization_id: 'org', visitors: { rows: true } },
        { alias: 'recipes', kind: 'recipe', entity: 'recipe' },
        { alias: 'mine', entity: 'project', view: 'mine' },
        { alias: 'all', entity: 'project' },
      ],
    },
  ],
  ['an entry that runs wins over any layout', { layout_config: { kind: 'orrery' } }, {}],
  [
    'a layout needs no code; options that do not fit are dropped',
    {
      entry: 'gone.tsx',
      layout_config: {
        kind: 'form',
        options: {
          title: ' ',
          intro: 'Hello',
          autoRun: 'yes',
          compact: false,
          response: 'mail',
          accent: 'info',
          suggestions: ['', 'quiz'],
          gate: { message: 'Careful', continueLabel: ' ' },
        },
      },
    },
    {
      entry: 'gone.tsx',
      layout: {
        kind: 'form',
        job: 'main',
        options: {
          intro: 'Hello',
          compact: false,
          accent: 'info',
          suggestions: ['quiz'],
          gate: { message: 'Careful' },
        },
      },
    },
  ],
])('%s', ([, stored, expected]) => {
  expect(appletRecordFromRow({ ...row, ...stored })).toEqual({ ok: true, record: { ...plain, ...expected } })
})

test.for<[unknown, string]>([
  [null, 'The Applet row has no id.'],
  [{ ...row, organization_id: null }, 'Applet a has no organization.'],
  [{ ...row, entry: 'constructor' }, 'Applet a has no entry file to run.'],
  [
    { ...row, files: [], layout_config: { kind: 'orrery' } },
    'Applet a uses a layout this version cannot show ("orrery").',
  ],
])('%j is refused', ([stored, message]) => {
  expect(appletRecordFromRow(stored)).toEqual({ ok: false, message })
})
