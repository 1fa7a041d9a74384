import type { AppletSource } from '@quendal/applets/contract'
import { expect, test } from 'vitest'
import { columnsOfDeclaredTable } from './columns'
import { readDeclaredTable, tablesToMake } from './declaration'
import { fieldSpecFor } from './make'
import { sampleRowsOf } from './sample-rows'
import { validateTableDeclarations } from './validate'

const name = { key: 'name', label: 'Name', type: 'text' }
const source = (alias: string, fields: unknown[] = [name], more: object = {}): AppletSource => ({
  alias,
  new_table: { name: alias, fields, ...more },
})
const link = (links_to?: object) => [name, { key: 'to', label: 'To', type: 'relation', links_to }]

test.for<[string, AppletSource[], string[]]>([
  ['a sound declaration', [source('Notes', [name, { key: 'on', label: 'On', type: 'date' }])], []],
  ['two names that give one table', [source('Notes'), source('notes ')], ['two new tables are both called "notes"']],
  [
    'every problem of a field, also of one that stands twice',
    [source('N', [name, { ...name, label: ' ', type: 'colour' }, { key: 'A b', label: 'A', type: 'select' }])],
    [
      'new table "N", field "name" appears twice',
      'new table "N", field "name" has no label',
      expect.stringMatching(/^new table "N", field "name": type "colour" is not one of date, text, /) as never,
      'new table "N": field key "A b" must be lower_snake_case',
      'new table "N", field "A b" is a choice and lists no options',
    ],
  ],
  [
    'choices that are no words for people',
    [source('N', [{ key: 's', label: 'S', type: 'select', options: ['open', 'Done', '', 'in work'] }])],
    [
      'new table "N", field "s" lists "open", "in work" — a choice is the word she reads, so write each as she would ("Open")',
    ],
  ],
  ['no fields', [source('N', [])], ['new table "N" has no fields']],
  ['a link to itself', [source('N', link({ alias: 'N' }))], ['new table "N", field "to" links to its own table']],
  [
    'links to what is no table of this organization',
    [
      source('N', [
        ...link({ alias: 'tasks' }),
        { key: 'b', label: 'B', type: 'relation', links_to: { alias: 'far' } },
      ]),
      { alias: 'tasks', entity: 'task' },
      { alias: 'far', table_id: 't', organization_id: 'other' },
      source('M', [{ key: 'c', label: 'C', type: 'relation', links_to: { alias: 'constructor' } }, ...link().slice(1)]),
      source('O', [{ key: 'd', label: 'D', type: 'entity_reference' }]),
    ],
    [
      'new table "N", field "to" links to "tasks", platform records — use type entity_reference with links_to.entities',
      'new table "N", field "b" links to "far", a table in another organization',
      'new table "M", field "c" links to source "constructor", which the record does not declare',
      'new table "M", field "to" is a link and names no links_to.alias or links_to.table_id',
      'new table "O", field "d" is an entity reference and names no links_to.entities',
    ],
  ],
  [
    'a circle',
    [source('A', link({ alias: 'B' })), source('B', link({ alias: 'A' }))],
    ['the new tables link to each other in a circle — one link must go'],
  ],
  [
    'title and rows that name no field; empty rows are not counted',
    [source('N', [name], { title_field: 'title', rows: [{ name: '' }, { name: 'x', size: 1 }] })],
    [
      'new table "N": title_field "title" is not one of its fields',
      'new table "N", sample row 1: "size" is not one of its fields',
    ],
  ],
  ['rows that are no list', [source('N', [name], { rows: 'x' })], ['new table "N": rows must be a list of rows']],
])('%s', ([, sources, problems]) => {
  expect(validateTableDeclarations(sources, [], 'org')).toEqual(problems)
})

test('a table that is there already is one to build on', () => {
  const known = { name: 'notes', table_id: 't1', organization_id: 'org' }
  expect(validateTableDeclarations([source('Notes')], [known], 'org')).toEqual([
    'new table "Notes": she already has a table called "Notes" (table_id t1) — build on it instead',
  ])
  expect(validateTableDeclarations([source('Notes')], [known], 'other')).toEqual([])
})

const table = readDeclaredTable({
  name: 'Orders',
  fields: [
    name,
    { key: 'on', label: 'On', type: 'date' },
    { key: 'cost', label: 'Cost', type: 'currency' },
    { key: 'state', label: 'State', type: 'multi_select', options: ['Open', 'Sent'] },
    { key: 'buyer', label: 'Buyer', type: 'relation', links_to: { alias: 'buyers' } },
  ],
  rows: [
    { name: 'One', on: '2026-03-01', cost: '1,200', state: 'open, Sent', buyer: 'Ada', old: 1 },
    { cells: [{ key: 'name', value: 'Two' }, { key: 'cost', value: 3 }, null] },
    { name: null, buyer: 'Ben' },
    'Three',
  ],
})

test('sample rows hold values of the fields, and no links', () => {
  expect(sampleRowsOf(table)).toEqual([
    { name: 'One', on: '2026-03-01', cost: 1200, state: ['Open', 'Sent'], old: 1 },
    { name: 'Two', cost: 3 },
  ])
})

test('fields are made, and shown before that, by their types', () => {
  const specs = table.fields.map((field, index) => fieldSpecFor(field, index, (alias) => `table of ${alias}`))
  expect(specs).toMatchObject([
    { type: 'text', required: false },
    { type: 'datetime', kind: 'date' },
    { type: 'currency', unit: 'USD' },
    { type: 'multi_select', options: ['Open', 'Sent'] },
    { type: 'relation', relationTarget: 'table of buyers' },
  ])
  expect(columnsOfDeclaredTable(table)).toMatchObject([
    { key: 'name', title: true, required: true },
    { key: 'on', type: 'date', required: false },
    { key: 'cost' },
    { key: 'state', multi: true, choices: [{ value: 'Open', label: 'Open' }, { value: 'Sent' }] },
    { key: 'buyer', linksTo: 'buyers', linksToSource: 'buyers' },
  ])
  expect(tablesToMake([source('N'), { alias: 'x', entity: 'task' }])).toHaveLength(1)
})
