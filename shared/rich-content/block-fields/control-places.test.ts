/*
 * Tries changes that were made against a shown model on a latest model that has moved on
 * meanwhile. A change takes the latest model first and the shown one second, and gives the changed
 * model or `STALE`. Rows are followed by what they hold, since their positions and `source`
 * numbers shift.
 */
import { expect, test } from 'vitest'
import type { ControlModel } from '../block-editors/definition'
import { addingRow, type ModelChange, removingRow, STALE, settingAll, settingAt, shiftingRow } from './control-places'

const row = (source: number, name: string, done = '') => ({ source, name, done })
const ada = row(0, 'Ada')
const ben = row(1, 'Ben')
const cleo = row(2, 'Cleo')
const shown = { title: 'Crew', size: 3, rows: [ada, ben, cleo] }
/** As when other changes have come between. */
const listed = (...rows: object[]) => ({ ...shown, rows: rows.map((each, source) => ({ ...each, source })) })
/**
 * Joins name and mark, so "Ben!" shows which row the change reached.
 */
const namesOf = (model: ControlModel | typeof STALE) =>
  model === STALE ? 'stale' : (model as typeof shown).rows.map(({ name, done }) => name + done).join(' ')

test('one entry changes in the latest model, if it is still what was shown', () => {
  const latest = { ...shown, size: 4 }
  expect(settingAt(['title'], 'Guests')(latest, shown)).toEqual({ title: 'Guests', size: 4, rows: shown.rows })
  // Shown was 3 and the latest is 4, so writing 5 would overwrite somebody else's change.
  expect(settingAt(['size'], 5)(latest, shown)).toBe(STALE)
  // The same was written already.
  expect(settingAt(['size'], 4)(latest, shown)).toEqual(latest)
  // Only the title differs from what was shown, so the latest size of 4 survives.
  expect(settingAll({ ...shown, title: 'Guests' })(latest, shown)).toMatchObject({ title: 'Guests', size: 4 })
  // The computed key makes `__proto__` an own entry; a plain assignment of a text to it would be
  // lost.
  expect(settingAt(['__proto__'], 'x')(latest, shown)).toEqual({ ...latest, ['__proto__']: 'x' })
})

// Index 1 means Ben as shown. With Ben now first, the mark lands at index 0; with two equal Bens
// the target is ambiguous and the change is stale. Cleo, shown at 2 and already at 1, moves on to
// 0.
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
