/*
 * Checks the texts and payloads of copying against two small clients and three columns. The
 * fixtures hold a bar, a line break, a missing stage and an id with a slash and a tilde, and
 * several tests share them, so a change to one shifts expectations elsewhere. The builders are
 * called directly, while the last test goes through the settings that wire them together.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { expect, test } from 'vitest'
import { rowCopyPayload, viewCopySettings } from './copy-settings'
import type { TableCopySpec } from './copy-spec'
import { copySubsetVariant } from './copy-subset'
import { listPayloadFromColumns, listPayloadFromSpec } from './list-payload'
import { listText, markdownRowTable } from './row-texts'

interface Client {
  readonly name: string
  readonly stage?: string
  readonly since?: Date
}

/**
 * The first id holds both characters that a JSON pointer escapes, the second column takes its id
 * from its accessor key and copies choices by their words, and the third has no value to copy.
 */
const COLUMNS: readonly TableColumn<Client>[] = [
  { id: 'a/b~c', accessorKey: 'name', header: 'Name | alias' },
  {
    accessorKey: 'stage',
    header: 'Stage',
    copyValue: true,
    filterOptions: [{ value: 'won', label: 'Won' }],
  },
  { id: 'buttons', customActions: () => null },
]
const CLIENTS: readonly Client[] = [{ name: 'Ada|Bo\r\nLtd', stage: 'won' }, { name: 'Cy' }]
/**
 * Cuts names to three letters, so the first client comes out as Ada and text from the spec differs
 * from text made by the columns. Without `agentRow`, the data of a row is the row itself.
 */
const CONTACT: TableCopySpec<Client> = { label: 'Contact', humanRow: ({ name }) => name.slice(0, 3) }

test('no cell breaks the markdown table', () => {
  expect(markdownRowTable(CLIENTS, COLUMNS).split('\n')).toEqual([
    '| Name \\| alias | Stage |',
    '| --- | --- |',
    '| Ada\\|Bo Ltd | Won |',
    '| Cy |  |',
  ])
  // Only the buttons column is left here, so there is no heading to draw and the result is empty
  // rather than a bare frame.
  expect(markdownRowTable(CLIENTS, COLUMNS.slice(2))).toBe('')
  expect(listText(CONTACT, CLIENTS.slice(1), COLUMNS.slice(2))).toBe('Contact (1 rows)\n\n\n\n---\n\nCy')
})

test.for([
  [1, {}, '1 selected Contact.'],
  [2, {}, '2 selected Contact rows.'],
  [2, { listLabel: 'Contacts' }, '2 selected Contacts.'],
] as const)('%i selected rows, labelled %j', ([count, labels, description]) => {
  const shown = CLIENTS.slice(0, count)
  const payload = listPayloadFromSpec({ ...CONTACT, ...labels }, { shown, all: CLIENTS }, { scope: 'selected' })
  expect(payload.description).toBe(description)
})

test('a list says how it came to be, as far as somebody asked for anything', () => {
  const rows = { shown: CLIENTS, all: CLIENTS }
  // No facts are given, so the search and sort keys are absent, while the filter count falls to 0
  // and the scope to view. `toEqual` takes an undefined key for an absent one.
  expect(listPayloadFromColumns(CONTACT, rows, COLUMNS.slice(0, 2))).toEqual({
    kind: 'table-view',
    location: 'Contact',
    description: 'Contact — current filtered/sorted view.',
    data: [
      { 'a/b~c': 'Ada|Bo\r\nLtd', stage: 'Won' },
      { 'a/b~c': 'Cy', stage: undefined },
    ],
    summary: 'Name | alias: Ada|Bo\r\nLtd\nStage: Won\n---\nName | alias: Cy\nStage: ',
    attributes: { visible_count: 2, total_count: 2, active_filters: 0, scope: 'view' },
  })
  const facts = { search: 'a', searchMatchMode: 'whole_words', anyOf: 'b', filterCount: 2, sort: 'name:asc' } as const
  // Spread after the built-in attributes, so its scope replaces view.
  const listAttributes = () => ({ scope: 'own' })
  expect(listPayloadFromSpec({ ...CONTACT, listAttributes }, rows, facts).attributes).toEqual({
    visible_count: 2,
    total_count: 2,
    search: 'a',
    search_match: 'whole_words',
    any_of: 'b',
    active_filters: 2,
    sort: 'name:asc',
    scope: 'own',
  })
})

test('the rows go to an assistant with the stored value beside the shown one', () => {
  const variant = copySubsetVariant(() => ({ columns: COLUMNS.slice(0, 2), rows: CLIENTS, label: 'Clients' }), 'A hint')
  expect(variant).toMatchObject({ id: 'copy-subset', section: 'ai', hint: 'A hint' })
  expect(variant.prepare()).toEqual({
    payload: {
      kind: 'rows',
      rows: [
        { 'a/b~c': 'Ada|Bo\r\nLtd', stage: 'Won', stage__id: 'won' },
        { 'a/b~c': 'Cy', stage: null, stage__id: null },
      ],
      columns: [
        { id: 'a/b~c', label: 'Name | alias', path: '/a~1b~0c', visible: true },
        { id: 'stage', label: 'Stage', path: '/stage', visible: true },
        { id: 'stage__id', label: 'Stage id', path: '/stage__id', visible: false },
      ],
    },
    label: 'Clients',
    envelope: { kind: 'table_rows', location: 'Clients', description: 'Clients' },
  })
})

test('what is no plain JSON is refused by its place', () => {
  // The accessor ignores the row and gives a Map, which has no plain JSON form, so the first row
  // already fails.
  const columns: readonly TableColumn<Client>[] = [{ id: 'since', accessorFn: () => new Map() }]
  const { prepare } = copySubsetVariant(() => ({ columns, rows: CLIENTS, label: 'Clients' }))
  expect(prepare).toThrow(expect.objectContaining({ code: 'unsupported-value', path: '/rows/0/since' }))
})

test('rows are read when somebody copies, not when the controls are drawn', () => {
  let shown: readonly Client[] = CLIENTS.slice(0, 1)
  const view = viewCopySettings({
    spec: CONTACT,
    isDefault: true,
    sourceId: 'clients:view',
    read: () => ({ shown, all: CLIENTS, columns: COLUMNS, facts: {} }),
  })
  // Swapped after the settings were made: a count of 1 below would mean that the rows had been
  // kept from the first read.
  shown = CLIENTS
  expect([view.label, view.human, view.agent?.().attributes?.visible_count]).toEqual(['Contact view', undefined, 2])
  expect(view.export?.sheetRows?.()).toHaveLength(2)
  expect(view.export?.sheetColumns?.().map(({ id }) => id)).toEqual(['a/b~c', 'stage'])

  // The columns shape only what the assistant gets; the human text and `data` still come from the
  // spec.
  const row = rowCopyPayload(CONTACT, CLIENTS[1] as Client, 'clients:row:2', () => COLUMNS.slice(0, 1))
  expect([row.human?.(), row.data(), row.agent?.().data]).toEqual(['Cy', CLIENTS[1], { 'a/b~c': 'Cy' }])
})
