/*
 * Tests the colour rules, the two ways into a style and the order in which sources of colour win.
 * The clock and the zone are both fixed, so that the day rules give the same answers on any
 * machine. The rule tests run from one table of cases, while the style tests compare whole
 * objects, which also shows that unusable parts are gone.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  cellColour,
  colourRuleTimeZone,
  isEmptyTableStyle,
  matchesRule,
  normaliseTableStyle,
  resolveTableStyle,
  rowColour,
  type StyleRuleOp,
  styleFromDecorations,
  type TableStyle,
} from '.'

/** A Sunday evening in New York, and Monday in UTC. */
const NOW = Date.parse('2026-03-09T01:00:00Z')
// The slot is global and outlasts a single test, so the zone is written before each one.
beforeEach(() => {
  colourRuleTimeZone().zone = 'America/New_York'
})

// Each case holds the op, the rule's value, the cell's value and the expected answer. `between` is
// not a known op and must match nothing.
test.for<[StyleRuleOp | 'between', string | undefined, unknown, boolean]>([
  ['is', 'Done', ' done ', true],
  ['is', 'Done', ['Open', 'Done'], true],
  ['is_not', 'Done', ['Open', 'Done'], false],
  ['contains', '', '', false],
  ['contains', 'port', { city: 'Porto' }, true],
  ['is_empty', undefined, [], true],
  ['is_true', undefined, 'true', false],
  ['gt', '10', '12', true],
  ['gt', '10', 'abc', false],
  ['lte', '0', '', false],
  ['is_today', undefined, '2026-03-08', true],
  ['is_today', undefined, '2026-03-09T03:00:00Z', true],
  ['is_overdue', undefined, '2026-03-08', false],
  ['is_overdue', undefined, '2026-03-07 12:00:00Z', true],
  ['is_this_week', undefined, '2026-03-02', true],
  ['is_this_week', undefined, '2026-03-09', false],
  ['in_next_days', '0', '2026-03-09', false],
  ['in_next_days', '2.9', '2026-03-10', true],
  ['in_next_days', '1e12', '2026-03-10', true],
  ['in_next_days', '-1', '2026-03-08', false],
  ['in_next_days', '', '2026-03-08', false],
  ['between', '1', '1', false],
])('%s %j of %j: %s', ([op, value, cell, matches]) => {
  expect(matchesRule({ op: op as StyleRuleOp, value }, cell, NOW)).toBe(matches)
})

/**
 * Ids and keys differ, so a result that still held an id would fail. `gone` belongs to no field,
 * and whatever refers to it has to disappear.
 */
const fields = [
  { id: 'f1', key: 'status' },
  { id: 'f2', key: 'paid' },
]
/**
 * The value is a number, while a finished style holds text, so '5' is expected from both
 * converters.
 */
const rule = { op: 'is', color: 'red', target: 'row', value: 5 } as const

test('a table’s decorations become a style by the fields that there are', () => {
  const decorations = {
    color_by: { field: 'gone', target: 'row' },
    rules: [
      { ...rule, field: 'gone' },
      { ...rule, id: 'own', field: 'f1' },
      { ...rule, field: 'f2' },
    ],
    columns: { f1: 'blue', gone: 'red' },
    cells: { r1: { f2: 'teal' }, r2: { gone: 'teal' } },
  } as const
  const style: TableStyle = {
    version: 1,
    rules: [
      { ...rule, id: 'own', field: 'status', value: '5' },
      { ...rule, id: 'decoration:2', field: 'paid', value: '5' },
    ],
    columns: { status: 'blue' },
    cells: { r1: { paid: 'teal' } },
  }
  expect(styleFromDecorations(decorations, fields)).toEqual(style)
  // The view's empty list takes the place of the table's rules, yet columns and cells still come
  // from the table.
  expect(resolveTableStyle(decorations, fields, { version: 1, rules: [] })).toEqual({ ...style, rules: [] })
  expect(resolveTableStyle(null, fields, null)).toEqual({ version: 1 })
})

test('a stored style loses what is none', () => {
  // Each part has something to refuse: the target `table`, the op `between`, the unknown colour
  // `purple`, and `constructor`, a name that plain objects inherit.
  const stored = {
    colorBy: { field: 'status', target: 'table' },
    rules: [
      { ...rule, id: 'a', field: 'x', op: 'between' },
      { ...rule, id: 'b', field: 'x', extra: 1 },
    ],
    rows: { r1: 'purple', r2: 'constructor' },
    cells: { r1: { a: 'red', b: 1 }, r2: {} },
  }
  // `rows` is missing altogether, since neither of its colours was known, and `r2` is missing
  // because it held no cells.
  expect(normaliseTableStyle(stored)).toEqual({
    version: 1,
    rules: [{ ...rule, id: 'b', field: 'x', value: '5' }],
    cells: { r1: { a: 'red' } },
  })
  expect([normaliseTableStyle('x'), normaliseTableStyle({ rows: { r: 'purple' } })].map(isEmptyTableStyle)).toEqual([
    true,
    true,
  ])
})

test('paint comes before rules, and these before the colours of values and columns', () => {
  const style: TableStyle = {
    version: 1,
    rows: { r1: 'pink' },
    rules: [
      { id: '1', field: 'status', op: 'is', value: 'late', color: 'red', target: 'row' },
      { id: '2', field: 'paid', op: 'is_false', color: 'amber', target: 'cell' },
    ],
    colorBy: { field: 'paid', target: 'cell' },
    columns: { paid: 'gray', status: 'blue' },
    cells: { r3: { paid: 'violet' } },
  }
  // Gives the colours of the row, of its `paid` cell and of its `status` cell, in that order.
  const colours = (id: string, data: object) => {
    const row = { id, data: data as Record<string, unknown> }
    return [
      rowColour(style, row, () => 'teal'),
      cellColour(style, row, 'paid', () => 'teal'),
      cellColour(style, row, 'status', () => 'teal'),
    ]
  }
  // Pink paint beats the red rule for 'late'. The `paid` cell is green, not teal, because `true`
  // never reaches the callback.
  expect(colours('r1', { status: 'late', paid: true })).toEqual(['pink', 'green', 'blue'])
  expect(colours('r2', { status: 'late', paid: false })).toEqual(['red', 'amber', 'blue'])
  // There is no status here, so no row rule matches, and the painted violet needs no value in the
  // cell.
  expect(colours('r3', { paid: null })).toEqual([undefined, 'violet', 'blue'])
  // The first item of the array, 'x', is handed to the callback, which answers teal.
  expect(colours('r4', { paid: ['x'] })).toEqual([undefined, 'teal', 'blue'])
  // The row's id is a name that objects inherit, and it must not be taken for paint. With no data,
  // `paid` falls through to its column's gray.
  expect(colours('constructor', {})).toEqual([undefined, 'gray', 'blue'])
})
