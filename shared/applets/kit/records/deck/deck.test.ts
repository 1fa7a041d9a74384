import type { DataPortRow } from '@quendal/data/entity'
import { expect, test, vi } from 'vitest'
import type { AppletColumn } from '../../../contract'
import type { RowWrites } from '../../rows/use-row-writes'
import { answerIdOf, deckAnswersOf, type RowDeckConfig, storedAnswer } from './deck-config'
import { createDeckWrites } from './deck-writes'
import {
  cardConditions,
  type DeckRulesOfRows,
  inAskingOrder,
  logicProblems,
  readMarkedParts,
  rowCard,
  sortedRows,
} from './row-cards'

const row = (_id: string, values: object): DataPortRow => ({ _id, _version: 1, _organization_id: 'o', ...values })
const column = (key: string, type: string): AppletColumn => ({
  ...{ key, label: key.toUpperCase(), type, origin: 'custom', required: false, multi: false, readOnly: false },
})
const rulesOf = (config: Partial<RowDeckConfig> = {}): DeckRulesOfRows => ({
  ...{ text: 'task', answer: 'done', ...config },
  answers: deckAnswersOf(config.answers ?? 'confirm'),
  columns: [column('task', 'text'), column('logic', 'json'), column('parts', 'text'), column('place', 'text')],
})

test('an answer is stored by its label, and found again in whatever way people write it', () => {
  const answers = deckAnswersOf('confirm')
  expect(answers.map(({ id }) => id)).toEqual(['later', 'no', 'yes'])
  const rules = { answers, answerValues: { yes: 1 } }
  expect(['yes', 'no', 'other', null].map((id) => storedAnswer(id, rules))).toEqual([1, 'No', 'other', null])
  expect(['NO ', 1, 'Yes', 'constructor', '', null].map((stored) => answerIdOf(stored, rules))).toEqual([
    ...['no', 'yes', 'yes'],
    ...[null, null, null],
  ])
})

test('a row is a card with what its columns hold', () => {
  const rules = rulesOf({ kicker: 'task', fields: ['place', 'empty'], suggested: 'hint', reason: 'why' })
  expect(
    rowCard(row('1', { task: 'Pack tea', place: 'Shelf 3', hint: 'YES', why: 'It is there' }), rules),
  ).toMatchObject({
    id: '1',
    title: 'Pack tea',
    value: 'Pack tea',
    fields: [{ label: 'PLACE', value: 'Shelf 3' }],
    recommendation: { answer: 'yes', reason: 'It is there' },
  })
  expect(rowCard(row('2', {}), rules).value).toBe(' ')
})

test('cards come in the order of the first key, and after those whose answers they wait for', () => {
  const rows = [
    row('a', { task: 'Wrap it', place: 2, logic: '{"item":"is it a gift?","is":"yes"}' }),
    row('b', { task: 'Weigh it', place: 1 }),
    row('c', { task: 'Is it a gift?', place: 2 }),
  ]
  const idsOf = (list: readonly DataPortRow[]) => list.map(({ _id }) => _id).join('')
  expect(idsOf(sortedRows(rows, [{ column: 'place' }, { column: 'task' }]))).toBe('bca')
  expect(idsOf(sortedRows(rows, [{ column: 'place', direction: 'desc' }]))).toBe('acb')

  const rules = rulesOf({ showIf: 'logic' })
  const conditions = cardConditions(rows, rules)
  expect([...conditions]).toEqual([['a', { item: 'c', is: ['yes'] }]])
  const ordered = inAskingOrder(rows, conditions)
  expect(idsOf(ordered)).toBe('cab')
  expect(logicProblems(ordered, rules, conditions)).toEqual([])

  const circle = [row('a', { task: 'A', logic: { item: 2 } }), row('b', { task: 'B', logic: { item: 1 } })]
  const problems = logicProblems(
    inAskingOrder(circle, cardConditions(circle, rules)),
    rules,
    cardConditions(circle, rules),
  )
  expect(problems).toHaveLength(1)
})

test.for([
  ['not JSON', []],
  [[{ categories: ['x'] }], []],
  [
    '[{"start":0,"end":1,"categories":["x",3],"answer":"good"}]',
    [{ start: 0, end: 1, categories: ['x'], suggested: null, answer: 'good' }],
  ],
] as const)('%j holds these marks', ([value, marks]) => {
  expect(readMarkedParts(value)).toEqual(marks)
})

function deckOver(config: Partial<RowDeckConfig>, rows: readonly DataPortRow[]) {
  const told: string[] = []
  const heard = (name: string): RowWrites => {
    const write =
      (what: string) =>
      async (...given: unknown[]) => {
        told.push([name, what, ...given.map((one) => JSON.stringify(one))].join(' '))
        return { ok: true, data: row('new', {}) } as const
      }
    return { create: write('create'), update: write('update'), archive: write('archive'), restore: write('restore') }
  }
  const writes = heard('rows')
  const tables = {
    rules: rulesOf(config),
    rows,
    writes: {
      ...writes,
      async update(id: string, patch: Readonly<Record<string, unknown>>) {
        await writes.update(id, patch)
        const data = { ...(tables.rows.find(({ _id }) => _id === id) ?? row(id, {})), ...patch }
        tables.rows = tables.rows.map((one) => (one._id === id ? data : one))
        return { ok: true, data } as const
      },
    },
    categoryRows: [],
    categoryWrites: heard('names'),
  }
  return { told, tables, deck: createDeckWrites(() => tables) }
}

test('of a group one row is picked: first the chosen one, and no row that is right already', async () => {
  const rows = ['a', 'b', 'c'].map((id) => row(id, { place: 'x', best: id === 'a' }))
  const { deck, told } = deckOver({ group: 'place', pick: 'best' }, [...rows, row('d', { place: 'y', best: true })])
  await deck.pick('x', 'b')
  expect(told).toEqual(['rows update "b" {"best":true}', 'rows update "a" {"best":false}'])
})

test('writes go one after the other, also after one that was refused', async () => {
  const { deck, told, tables } = deckOver({}, [])
  const first = Promise.withResolvers<never>()
  vi.spyOn(tables.writes, 'update').mockReturnValueOnce(first.promise)
  const answers = [deck.answer('a', 'yes'), deck.answer('a', null)]
  await Promise.resolve()
  expect(told).toEqual([])
  first.reject(new Error('Not now.'))
  await expect(answers[0]).rejects.toThrow('Not now.')
  await answers[1]
  expect(told).toEqual(['rows update "a" {"done":null}'])
})

test('an answer taken back leaves what the field held before it, unless that was an answer too', async () => {
  const { deck, told } = deckOver({}, [row('a', { done: 'Open' }), row('b', { done: 'No' })])
  for (const id of ['a', 'b']) for (const answer of ['yes', null]) await deck.answer(id, answer)
  expect(told.filter((_, at) => at % 2)).toEqual(['rows update "a" {"done":"Open"}', 'rows update "b" {"done":null}'])
})

test('so does one that was changed after its row had left the list', async () => {
  const { deck, told, tables } = deckOver({}, [row('a', { done: 'Open' })])
  await deck.answer('a', 'yes')
  tables.rows = []
  for (const answer of ['no', null]) await deck.answer('a', answer)
  expect(told.at(-1)).toBe('rows update "a" {"done":"Open"}')
})

test('a category is made once, and changed from then on', async () => {
  const { deck, told } = deckOver({ categoryTable: { source: 'names', name: 'name', answer: 'kind' } }, [])
  await deck.category('Fragile', { name: 'Fragile', answer: 'no' })
  await deck.category('Fragile', { name: 'Fragile', answer: 'yes' })
  await deck.category('Fragile', null)
  expect(told).toEqual([
    'names create {"name":"Fragile","kind":"No"}',
    'names update "new" {"kind":"Yes"}',
    'names archive "new"',
  ])
})

test('only a changed logic is saved, in the form that its column takes', async () => {
  const rows = [row('a', { logic: { item: 'b', is: ['yes'] }, parts: '{"item":"b"}' }), row('b', {})]
  const logic = [
    { id: 'a', showIf: { is: ['yes'], item: 'b' } },
    { id: 'b', showIf: { item: 'a' } },
  ]
  const inJson = deckOver({ showIf: 'logic' }, rows)
  await inJson.deck.saveLogic(logic)
  expect(inJson.told).toEqual(['rows update "b" {"logic":{"item":"a"}}'])
  const inText = deckOver({ showIf: 'parts' }, rows)
  await inText.deck.saveLogic([{ id: 'a' }, { id: 'b', showIf: { item: 'a' } }])
  expect(inText.told).toEqual([
    'rows update "a" {"parts":null}',
    String.raw`rows update "b" {"parts":"{\"item\":\"a\"}"}`,
  ])
  await expect(deckOver({}, rows).deck.saveLogic(logic)).rejects.toThrow('This table has no field')
})
