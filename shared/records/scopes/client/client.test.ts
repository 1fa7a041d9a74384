/*
 * Exercises the scopes client against scripted answers, given by door name, and checks both what
 * comes back and which calls were sent. The cases are those that the client decides by itself:
 * empty input, refusals by some organizations, the end of paging, the making of specs and slugs,
 * and responses that do not confirm a write.
 */
import { expect, test } from 'vitest'
import { dataOf, errorOf } from '../../testing/results'
import { refused, scriptedRecords } from '../../testing/scripted-store'

test('without an organization, a query or an id, nothing is asked', async () => {
  const { records, sent } = scriptedRecords({})
  const { tree, types, search, archivedScopesOfType } = records.scopes
  const answers = [
    tree(['']),
    types([], { withCounts: true }),
    search(['o'], ' '),
    archivedScopesOfType('o', 't', new Set()),
  ]
  expect(await Promise.all(answers.map(dataOf<unknown>))).toEqual([
    [],
    { types: [], counts: {} },
    { scopes: [], total: 0 },
    [],
  ])
  expect(sent).toEqual([])
})

test('a field is found although one organization fails; when none has it, that failure is returned', async () => {
  const { scopes } = scriptedRecords({
    read_records_by_ids: (args) =>
      args.p_organization_id === 'bad' ? refused('42501') : [{ id: 'f', document: { entity_definition_id: 't' } }],
    context_items: [{ id: 'f' }],
  }).records
  expect((await dataOf(scopes.field('f', ['bad', 'good']))).id).toBe('f')
  // `good` does answer, but with record `f`, so nothing is found for `x` and the refusal of `bad`
  // is the result.
  expect((await errorOf(scopes.field('x', ['good', 'bad']))).code).toBe('door')
  expect((await errorOf(scopes.field('x', ['good']))).message).toBe('This field could not be found.')
})

test('the search for archived scopes ends when all are found', async () => {
  const { records, sent } = scriptedRecords({
    read_records_archived: Array.from({ length: 200 }, (_, at) => ({ id: `${at}` })),
  })
  expect(await dataOf(records.scopes.archivedScopesOfType('o', 't', new Set(['3', '9'])))).toHaveLength(2)
  // The scripted page is full with 200 rows, so its length would call for another page. Only the
  // two matches end the loop.
  expect(sent).toHaveLength(1)
})

test('a spec holds only what has a value, and a bad slug writes nothing', async () => {
  const { records, argsOf } = scriptedRecords({ context_type_write: { row: {} } })
  await records.scopes.createType('o', { label_singular: 'Café Owner' })
  await records.scopes.updateType('t', { color: 'red' })
  expect((await errorOf(records.scopes.updateType('t', { slug: 'No Slug' }))).code).toBe('invalid_argument')
  // Two specs for three calls, since the bad slug stops the third before its door. The strict
  // comparison also tells an absent key from one that holds undefined.
  expect(argsOf('context_type_write').map(({ p_spec }) => p_spec)).toStrictEqual([
    {
      label_singular: 'Café Owner',
      slug: 'cafe-owner',
      icon: 'folder',
      description: '',
      sort_order: 0,
      default_variable_keys: [],
    },
    { color: 'red' },
  ])
})

test('a write that does not say what it saved has failed', async () => {
  const { scopes } = scriptedRecords({
    context_scope_write: {},
    context_value_write: { error: { code: 'toString' } },
  }).records
  // The call itself succeeds here, but its data has no `row`.
  expect((await errorOf(scopes.updateScope('s', { name: 'x' }))).code).toBe('internal')
  expect(await errorOf(scopes.writeValue({ scope_id: 's', field_id: 'f', kind: 'string' }))).toEqual({
    code: 'internal',
    message: 'The value was not saved.',
  })
})
