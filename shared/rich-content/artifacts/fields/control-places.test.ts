/*
 * Checks how a change planned against one reading of a model lands in a later one. Each builder
 * returns a function that takes the latest model first and the shown one second, and yields a
 * changed model or STALE. Most cases share one crew model, with other rows put in to stand for
 * what happened in between.
 */
import { expect, test } from 'vitest'
import type { ControlModel } from '../editors/definition'
import {
  addingRow,
  type ModelChange,
  movingToList,
  movingToParent,
  removingRow,
  STALE,
  settingAll,
  settingAt,
  shiftingRow,
} from './control-places'

const row = (source: number, name: string, done = '') => ({ source, name, done })
const ada = row(0, 'Ada')
const ben = row(1, 'Ben')
const cleo = row(2, 'Cleo')
const shown = { title: 'Crew', size: 3, rows: [ada, ben, cleo] }
/** As when other changes have come between. */
const listed = (...rows: object[]) => ({ ...shown, rows: rows.map((each, source) => ({ ...each, source })) })
/**
 * The done mark is glued to the name, so that 'Ben!' tells both which row was written and where it
 * stands.
 */
const namesOf = (model: ControlModel | typeof STALE) =>
  model === STALE ? 'stale' : (model as typeof shown).rows.map(({ name, done }) => name + done).join(' ')

test('one entry changes in the latest model, if it is still what was shown', () => {
  const latest = { ...shown, size: 4 }
  expect(settingAt(['title'], 'Guests')(latest, shown)).toEqual({ title: 'Guests', size: 4, rows: shown.rows })
  // Size was shown as 3 and is 4 by now. It equals neither the shown value nor the 5 to be
  // written, so the change is refused.
  expect(settingAt(['size'], 5)(latest, shown)).toBe(STALE)
  // How a number is written makes no other value of it, but a name of digits is one.
  expect(settingAt(['size'], 5)({ ...shown, size: '3.0' }, shown)).not.toBe(STALE)
  expect(settingAt(['size'], 5)({ ...shown, size: '03' }, shown)).toBe(STALE)
  // The same was written already.
  expect(settingAt(['size'], 4)(latest, shown)).toEqual(latest)
  // Only the title differs from the drawn model. The size of 3 that the new model carries is
  // skipped, and the later 4 survives.
  expect(settingAll(shown, { ...shown, title: 'Guests' })(latest, shown)).toMatchObject({ title: 'Guests', size: 4 })
  // Without the brackets, the key in an object literal would name the prototype instead of an
  // entry.
  expect(settingAt(['__proto__'], 'x')(latest, shown)).toEqual({ ...latest, ['__proto__']: 'x' })
})

// Indexes count in the shown rows, so 1 means Ben. An equal row is sought at that index, then
// elsewhere, where it must be the only one. Failing that, the index holds only if the lengths
// agree: Bo is taken for Ben among three rows, but with two left the answer is stale.
test.for<[string, ModelChange, ControlModel, string]>([
  ['a cell', settingAt(['rows', 1, 'done'], '!'), shown, 'Ada Ben! Cleo'],
  ['a cell of a row that moved', settingAt(['rows', 1, 'done'], '!'), listed(ben, ada, cleo), 'Ben! Ada Cleo'],
  [
    'a cell below a new row',
    settingAt(['rows', 1, 'done'], '!'),
    listed(row(0, 'Eve'), ada, ben, cleo),
    'Eve Ada Ben! Cleo',
  ],
  [
    'a cell of a row with another change',
    settingAt(['rows', 1, 'done'], '!'),
    listed(ada, row(1, 'Bo'), cleo),
    'Ada Bo! Cleo',
  ],
  ['a cell that changed', settingAt(['rows', 1, 'done'], '!'), listed(ada, row(1, 'Ben', '?'), cleo), 'stale'],
  ['a cell of a row that went', settingAt(['rows', 1, 'done'], '!'), listed(ada, cleo), 'stale'],
  ['a cell of one of two equal rows', settingAt(['rows', 1, 'done'], '!'), listed(ben, ada, ben, cleo), 'stale'],
  ['a removed row', removingRow(['rows'], 1), listed(ben, ada, cleo), 'Ada Cleo'],
  ['a row moved up twice', shiftingRow(['rows'], 2, -1), listed(ada, cleo, ben), 'Cleo Ada Ben'],
  ['a row that can’t go further', shiftingRow(['rows'], 0, -1), shown, 'Ada Ben Cleo'],
  ['a new row', addingRow(['rows'], ({ length }) => row(length, 'Eve')), listed(ada), 'Ada Eve'],
])('%s', ([, change, latest, names]) => {
  expect(namesOf(change(latest, shown))).toBe(names)
})

test('a whole model or list that was made before other changes undoes none of them', () => {
  const written = { ...shown, title: 'Guests' }
  expect(settingAll(shown, { ...shown, size: 4 })(written, written)).toEqual({ ...written, size: 4 })
  const withCell = listed(ada, row(1, 'Bo'), cleo)
  // A list is compared with the drawn model, not with the second argument, which has Bo already
  // and would let the old rows overwrite him.
  expect(settingAll(shown, { ...shown, rows: [ben, ada, cleo] })(withCell, withCell)).toBe(STALE)
})

test('a row that moves to another list or parent takes its latest values along', () => {
  const lists = { open: [ada, ben], done: [cleo] }
  const latest = { open: [row(0, 'Eve'), row(1, 'Ada'), row(2, 'Bo')], done: [] }
  const changed = movingToList('open', 0, 'done')(latest, lists) as typeof lists
  expect([changed.open, changed.done].map((rows) => rows.map(({ name }) => name))).toEqual([['Eve', 'Bo'], ['Ada']])
  // Ben has no equal left, and three open rows against two shown rule out going by position.
  expect(movingToList('open', 1, 'done')(latest, lists)).toBe(STALE)

  const phase = (source: number, name: string, ...tasks: object[]) => ({ source, name, tasks })
  const plan = { phases: [phase(0, 'Before', ada, ben), phase(1, 'After')] }
  const renamed = { phases: [phase(0, 'Before', ada, row(1, 'Bo')), phase(1, 'Later', cleo)] }
  // Both phases and the task have changed, yet each list kept its length, so all three are found
  // by position.
  expect(movingToParent(['phases', 0, 'tasks'], 1, 1)(renamed, plan)).toEqual({
    phases: [phase(0, 'Before', ada), phase(1, 'Later', cleo, { ...row(1, 'Bo'), from: { parent: 0 } })],
  })
})
