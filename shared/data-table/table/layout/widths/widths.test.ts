import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { expect, test } from 'vitest'
import { indentPlaceOf, restoreColumnWidths } from './column-widths'
import { chooseFoldedColumns } from './fold-columns'
import { type ActionWidths, planColumnWidths, type WidthPlanRequest } from './plan-widths'
import { rowOpeningShowsFields } from './row-opening-shows-fields'
import { fitColumnWidths, shareColumnWidths } from './share-widths'

const written = (widths: ReadonlyMap<string, number> | undefined) =>
  widths && [...widths].map(([id, width]) => id + width).join(' ')

/** "a100 b50" */
const read = (text: string) =>
  new Map(text.split(' ').map((entry) => [entry.charAt(0), Number(entry.slice(1))] as const))

test.for<[string, number, { growOnly?: boolean; least?: number }, string | undefined]>([
  ['a100 b300', 800, {}, 'a200 b600'],
  ['a100 b300', 200, {}, 'a50 b150'],
  // The least width of one leaves less for the others.
  ['a50 b50 c900', 200, {}, 'a40 b40 c120'],
  ['a100 b300', 200, { least: 90 }, 'a90 b110'],
  ['a100 b100 c100', 100, {}, 'a40 b40 c40'],
  ['a100 b100 c100', 500, {}, 'a168 b166 c166'],
  ['a100 b300', 200, { growOnly: true }, 'a100 b300'],
  ['a100', 0, {}, undefined],
])('%s share %i px %j', ([text, available, { growOnly, least }, expected]) => {
  const widths = read(text)
  const request = { ids: [...widths.keys()], widthOf: (id: string) => widths.get(id), available, growOnly }
  const given = least === undefined ? request : { ...request, minWidth: () => least }
  expect(written(shareColumnWidths(given))).toBe(expected)
})

test.for<[string, number, boolean, string | undefined, string]>([
  ['a100 b200', 500, true, 'a', 'a300 b200'],
  ['a100 b200', 500, true, undefined, 'a166 b334'],
  ['a100 b200', 500, false, 'a', 'a100 b200'],
  // The others shrink first.
  ['a200 b200 c200', 400, true, 'a', 'a200 b100 c100'],
  ['a200 b200 c200', 300, true, 'a', 'a140 b80 c80'],
  ['a200 b200 c200', 0, true, 'a', 'a80 b80 c80'],
  ['a200 b60', Number.NaN, true, 'a', 'a200 b80'],
])('%s fit %d px, growing: %s, primary: %s', ([text, available, grow, primary, expected]) => {
  const widths = read(text)
  const ids = [...widths.keys()]
  const fit = fitColumnWidths({ ids, widthOf: (id) => widths.get(id), available, floorOf: () => 80, grow, primary })
  expect(written(fit)).toBe(expected)
})

test.for<[string, number, string | undefined]>([
  ['a b c d', 600, undefined],
  ['a b c d', 599, undefined],
  ['a b c d', 380, 'd'],
  ['a b c d', 250, 'c d'],
  ['a b c! d', 250, 'b d'],
  ['a b c d~', 250, 'b c'],
  ['a b! c! d~', 250, 'd'],
  ['a', 50, ''],
])('of %s, in %i px fold %s', ([text, clientWidth, folded]) => {
  const measured = text.split(' ').map((id) => ({
    id: id.charAt(0),
    width: 150,
    floor: 100,
    keep: id.endsWith('!'),
    late: id.endsWith('~'),
  }))
  const chosen = chooseFoldedColumns({ measured, scrollWidth: 600, clientWidth, utilities: 0 })
  expect(chosen?.folded.join(' ')).toBe(folded)
})

const COLUMNS: TableColumn<object>[] = [
  { id: 'is_favorite', accessorKey: 'is_favorite' },
  { id: 'n', width: 200 },
  { id: 's', width: 100 },
  { id: 'f', width: 90, resizable: false },
  { id: 'x', customActions: () => null },
]
const MEASURED: ActionWidths = { width: 1000, actions: 60, slack: 0, custom: new Map([['x', 70]]) }
const plan = (change: Partial<WidthPlanRequest<object>>) =>
  planColumnWidths({
    mode: 'grow',
    columns: COLUMNS,
    measured: MEASURED,
    userWidths: new Map(),
    selectionWidth: null,
    automaticWidth: () => undefined,
    floorOf: () => 50,
    ...change,
  })

test('a plan shares what marks, fixed columns and actions leave', () => {
  expect(written(plan({})?.widths)).toBe('n640 s100 x70')
  expect(plan({})?.tableWidth).toBe(1000)
  expect(written(plan({ userWidths: new Map([['n', 300]]) })?.widths)).toBe('s440 n300 x70')
  expect(written(plan({ selectionWidth: undefined })?.widths)).toBe('n604 s100 x70')
  expect(written(plan({ mode: 'share' })?.widths)).toBe('n494 s246 x70')
  expect(plan({ mode: 'share' })?.tableWidth).toBeUndefined()
  expect(plan({ mode: 'off' })).toBeUndefined()
  expect(plan({ measured: undefined })).toBeUndefined()
})

test('kept widths come back within their limits, for columns that are still there', () => {
  const columns: TableColumn<object>[] = [{ id: 'a', minWidth: 80, maxWidth: 200 }, { id: 'b' }, ...COLUMNS]
  const saved = [
    ['a', 10],
    ['b', 5000],
    ['is_favorite', 12],
    ['gone', 100],
  ] as const
  expect(written(restoreColumnWidths(saved, columns))).toBe('a80 b2000 is_favorite40 f90')
  expect(restoreColumnWidths([['gone', 100]], columns).size).toBe(0)
})

test('rows are set in where a column tells what they are, not beside a star', () => {
  const star: TableColumn<object> = { accessorKey: 'is_favorite' }
  expect([indentPlaceOf([star, { id: 'name' }]), indentPlaceOf([star])]).toEqual([1, 0])
})

const SETTINGS: OrvekDataTableProps<object> = {
  columns: [],
  getRowId: () => '',
  actionsLayout: { placement: 'none' },
}
const draw = () => null
test.for<[Partial<OrvekDataTableProps<object>>, boolean]>([
  [{}, true],
  [{ foldsIntoRowDoor: true, rowClick: 'page' }, true],
  [{ rowClick: 'page' }, false],
  [{ rowClick: 'detail', detail: { render: draw } }, false],
  [{ rowClick: 'window', detail: { render: draw } }, true],
  [{ onRowOpen: draw }, false],
  [{ onRowOpen: draw, window: { openOnRowClick: true } }, true],
  [{ rowClick: 'none', actionsLayout: { placement: 'column' } }, true],
  [{ rowClick: 'none', actionsLayout: { placement: 'column' }, window: { render: draw } }, false],
])('a row with %j shows folded columns: %s', ([change, expected]) => {
  expect(rowOpeningShowsFields({ ...SETTINGS, ...change })).toBe(expected)
})
