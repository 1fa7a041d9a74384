import type { TableField } from '@quendal/records'
import { expect, test, vi } from 'vitest'
import { relationNameIndex } from '../typed-values'
import { arrangeRows, flaggedRows, rowsToWrite, suggestCombination, withoutLeftOut } from './arrange-rows'
import { doKindsClash, guessedKind, kindSpec } from './column-kinds'
import { ColumnVerdicts, choiceIndexFrom, judgeColumn, judgeInSteps, ruleRefusals } from './judge-column'
import { DEFAULT_LINK_CHOICES, linkedCell, linkSummary } from './linked-names'
import { type ImportRow, type PlanColumn, planOf, titleKeyOf } from './plan'
import { begunMapping, chooseTitleColumn, startingMapping } from './title-column'

/** The first line holds the headers. */
function parsed(text: string) {
  const [headers = [], ...lines] = text.split('\n').map((line) => line.split('|'))
  const rows: ImportRow[] = lines.map((cells) =>
    Object.fromEntries(headers.map((header, index) => [header, cells[index] ?? ''])),
  )
  return { headers, rows }
}

const column = (header: string, type = 'text', more: Partial<PlanColumn> = {}): PlanColumn => ({
  header,
  type,
  matched: false,
  label: header,
  samples: [],
  isAmbiguous: false,
  collides: false,
  ...more,
})

const NAMES = { title: 'Name', table: 'Customers', row: 'Customer' }

test.for<[title: string | undefined, text: string, names?: typeof NAMES]>([
  ['name', 'Notes|name\na|b'],
  ['Customer name', 'Notes|Customer name\na|x\nb|x'],
  [undefined, 'Amount|When\n$1,200|3/4/2021\n$900|March 5, 2021'],
  ['Code', 'Colour|Code\nred|A1\nred|B2', { ...NAMES, title: '' }],
  ['Job', 'Colour|Job\nred|a\nred|a\nblue|a', { title: '', table: '', row: '' }],
  ['City', 'Mail|City\na@b.co|Rome\nc@d.co|Rome', { title: '', table: '', row: '' }],
])('%s names the rows of %j', ([title, text, names = NAMES]) => {
  const { headers, rows } = parsed(text)
  const columns = headers.map((header) => column(header))
  expect(chooseTitleColumn(columns, rows, names)?.header).toBe(title)
})

test('a field of numbers names no rows', () => {
  const plan = planOf({ columns: [], fields: [{ key: 'n', label: 'N', field_id: 'f', type: 'Number' }] })
  const table = { id: 't', organization_id: 'o' }
  expect(['n', 'f', 'name', ''].map((title_field) => titleKeyOf(plan, { ...table, title_field }))).toEqual([
    undefined,
    undefined,
    'name',
    undefined,
  ])
})

test('linked names fill the field that names a row when nothing else does', () => {
  const table = { id: 't', organization_id: 'o', title_field: 'name' }
  const buyer = column('Buyer', 'relation', { relationTarget: 'customers' })
  const plan = { columns: [column('Fee', 'currency'), buyer], fields: [] }
  const { rows } = parsed('Fee|Buyer\n$1|Acme\n$2|Bolt')
  expect(startingMapping(plan, table, [], rows)).toEqual({ mapping: { __name__: 'name' }, titleFromLink: 'Buyer' })
  const other = { ...plan, columns: [column('Name', 'text', { matched: true, fieldKey: 'name' }), buyer] }
  expect(startingMapping(other, table, [], rows)).toEqual({ mapping: { Name: 'name' } })
})

test.for([
  ['Name|City\nAcme|Berlin\nacme |Berlin\nBolt|Paris', true, 'combine'],
  ['Name|City\nAcme|Berlin\nBolt|Paris', false, 'each'],
  // Two orders of one customer are two orders.
  ['Name|City|Amount\nAcme|Berlin|100\nAcme|Berlin|250\nBolt|Paris|7', true, 'each'],
  ['Name|Text|Amount\nBank|Fee|-1,00\nBank|Fee|-1,00\nAcme|Fuel|-250,00', true, 'each'],
  ['Name|City|Customer\nAcme|Berlin|1001\nAcme|Berlin|1001\nBolt|Paris|1002', true, 'combine'],
  ['Name|City|Paid\nAcme|Berlin|yes\nAcme|Berlin|no\nBolt|Paris|no', true, 'each'],
  ['Name|City\nAcme|Berlin\nAcme|Rome\nBolt|Paris', true, 'each'],
  ...['100 €|250 €', 'CA$100|CA$250', '-$5|$7', '1.234,56|99,50', '14:00|15:30', '9.3.2021|10.3.2021', '1|2|n/a'].map(
    (amounts) => {
      const [first, second, third = ''] = amounts.split('|')
      const text = `Name|City|Figure\nAcme|Berlin|${first}\nAcme|Berlin|${second}\nBolt|Paris|${third}`
      return [text, true, 'each'] as const
    },
  ),
  ['Name|City|Phone\nAcme|Berlin|030 123 4567\nAcme|Berlin|030 123 4568\nBolt|Paris|', true, 'combine'],
  ['Name|City|Tag\nAcme|Berlin|new\nAcme|Berlin|large\nBolt|Paris|', true, 'combine'],
] as const)('%j', ([text, namesRepeat, suggestion]) => {
  expect(suggestCombination(parsed(text), 'Name')).toEqual({ namesRepeat, suggestion })
})

test('combined rows keep each of their values once, and the lines they came from', () => {
  const source = parsed('Name|Tag|Note\n Acme|a|\nBolt|b|n\n|c|\nACME|A|x\nacme|d|y')
  const { rows, lines, many } = arrangeRows(source, 'Name')
  expect(rows.map((row) => Object.values(row).join('|'))).toEqual(['Acme|a; d|x; y', 'Bolt|b|n', '|c|'])
  expect([lines, [...many]]).toEqual([
    [[1, 4, 5], [2], [3]],
    ['Tag', 'Note'],
  ])
  expect(rowsToWrite({ rows, lines, many }, { leftOut: [0] }).map(({ line }) => line)).toEqual([2, 3])
})

test('a quantity is read as the amounts beside it are written', () => {
  const { rows } = parsed('Count|Price\n1,000|2,35\n25,000|x')
  const { refusals } = judgeColumn(
    'Count',
    field('Count', { type: 'range', rules: [{ kind: 'max', value: 30 }] }),
    rows,
  )
  expect(refusals).toEqual([])
})

test('rows that are left out count in no check, and keep their places', () => {
  const arranged = arrangeRows(parsed('State|Fee\nOpen|5\nState|Fee\nLate|x'))
  const { rows } = withoutLeftOut(arranged, { leftOut: [1] })
  const options = choiceIndexFrom([{ id: 'o', label: 'Open', deleted_at: null, metadata: {} }])
  expect(judgeColumn('State', field('state', { type: 'list' }), rows, { options }).newChoices).toEqual(['Late'])
  expect(judgeColumn('Fee', field('fee', { type: 'range' }), rows).refusals).toMatchObject([{ line: 3, raw: 'x' }])
})

test('an import that goes on sends its columns where they went before', () => {
  const plan = planOf({
    fields: ['name', 'buyer'].map((key) => ({ key, label: key, field_id: key, type: 'text' })),
    columns: ['Order', 'Customer', 'City', 'Note'].map((header) => ({ header, matched: false, field_key: null })),
  })
  const begun = {
    tableId: 't',
    digest: 'd',
    total: 3,
    at: 1,
    arrangement: { leftOut: [], titleFromLink: 'Customer' },
    mapping: { Order: 'name', Customer: 'buyer', City: 'gone' },
  }
  expect(begunMapping(plan, begun)).toEqual({
    mapping: { Order: 'name', Customer: 'buyer' },
    leftOut: new Set(['City', 'Note']),
    titleFromLink: 'Customer',
  })
})

test('blank rows and repeated headers are flagged', () => {
  expect(flaggedRows(parsed('a|b\n1|2\n |\na|b\n|2').rows, ['a', 'b'])).toEqual([1, 2])
  expect(
    flaggedRows(
      [
        { Q: 'Q', 'Q 2': 'Q' },
        { Q: 'Q', 'Q 2': '2' },
      ],
      ['Q', 'Q 2'],
    ),
  ).toEqual([0])
})

test.for<[type: string, values: string[], kind: string | undefined, many?: boolean]>([
  ['text', ['a@b.co', 'c@d.co', '-'], 'email'],
  ['text', ['a@b.co'], 'text'],
  ['text', ['030 123 4567', '030 123 4568'], 'phone'],
  ['number', ['1', '2'], 'number'],
  ['number', ['02134'], 'text'],
  ['number', ['+49', '+358'], 'text'],
  ['number', ['+4930123456', '+4930123457'], 'phone'],
  ['number', ['+49 30 2511631', '+49 30 6660674'], 'phone'],
  ['number', ['+3', '-2'], 'number'],
  ['number', ['1', '2'], 'text', true],
  ['date', ['2021-03-09 10:00'], 'datetime'],
  ['text', ['31/12/2025', '1/2/2026'], 'date'],
  ['text', ['77,50', '1.250'], 'number'],
  ['text', ['€ 77,50', '€ 8,40'], 'currency'],
  ['boolean', ['yes'], 'checkbox'],
  ['relation', ['Acme'], undefined],
])('a new column of %s %j is %s', ([type, values, kind, many = false]) => {
  expect(guessedKind(column('c', type), values, many)).toBe(kind)
})

test.for(['date', 'text'])('invoice numbers that the store takes for a %s stay as they are written', (type) => {
  expect(guessedKind(column('Nr faktury', type), ['11/01/2027', '12/01/2027'], false)).toBe('text')
})

test('a kind is declared with its settings', () => {
  expect([
    kindSpec('date', column('c'), []),
    kindSpec('currency', column('c', 'currency', { unit: '€' }), []),
    kindSpec('currency', column('c'), ['€ 77,50', '€ 8,40']),
    kindSpec('multi_select', column('c'), ['a; b', 'B,c']),
  ]).toEqual([
    { type: 'datetime', kind: 'date' },
    { type: 'currency', unit: '€' },
    { type: 'currency', unit: '€' },
    { type: 'multi_select', options: ['a', 'b', 'c'] },
  ])
  expect([doKindsClash('text', 'number'), doKindsClash('currency', 'number'), doKindsClash('number', 'text')]).toEqual([
    true,
    false,
    false,
  ])
})

const field = (key: string, more: Partial<TableField> = {}): TableField => ({ id: key, key, label: key, ...more })

test('each cell is judged once, by its field’s kind, choices and rules', () => {
  const { rows } = parsed('n|s|d\n5|open|25/12/2021\n$7|Late|1/2/2021\nx|new|\n|NEW|soon')
  const amount = field('Fee', { type: 'range', format: 'currency', rules: [{ kind: 'max', value: 6 }] })
  const status = field('Status', { type: 'list' })
  const option = (label: string, retired = false) => ({ id: label, label, deleted_at: null, metadata: { retired } })
  const options = choiceIndexFrom([option('Open'), option('Late'), option('New', true)])

  expect(judgeColumn('n', amount, rows)).toMatchObject({
    judged: 3,
    refusals: [
      { line: 2, raw: '$7', why: 'Fee cannot be more than 6' },
      { line: 3, raw: 'x', why: expect.stringMatching(/^Fee holds a number/) },
    ],
  })
  expect(judgeColumn('s', status, rows)).toMatchObject({ judged: 0 })
  expect(judgeColumn('s', status, rows, { options })).toMatchObject({ judged: 4, refusals: [], newChoices: ['new'] })
  expect(judgeColumn('s', status, rows, { options: choiceIndexFrom([]) }).newChoices).toEqual(['open', 'Late', 'new'])

  const due = field('Due', { type: 'range', config: { kind: 'date' } })
  const byDay = parsed('d\n25/12/2021\n1/2/2021').rows
  expect(judgeColumn('d', due, byDay).refusals).toEqual([])
  expect(ruleRefusals([due], rows, { d: 'Due', n: 'gone' }, new Map(), new Map())).toMatchObject([
    { line: 4, judged: 3 },
  ])
})

test('a column that is sent elsewhere is judged alone', () => {
  const { rows } = parsed('a|b\n1|2\nx|3')
  const [one, other] = [field('One', { type: 'range' }), field('Other', { type: 'range' })]
  const verdicts = new ColumnVerdicts()
  const judged = (a: TableField) => [verdicts.of('a', a, rows, {}), verdicts.of('b', other, rows, {})] as const
  const [before, after] = [judged(one), judged(other)]
  expect(after[0]).not.toBe(before[0])
  expect(after[1]).toBe(before[1])
})

test('a long column is judged in pieces, and its verdict comes when all of it is', async () => {
  const rows = Array.from({ length: 5000 }, (_, index) => ({ n: index % 1000 === 7 ? 'x' : String(index) }))
  const asked = ['n', field('Fee', { type: 'range' }), rows, {}] as const
  expect([...judgeInSteps(...asked)].length).toBeGreaterThanOrEqual(50)
  const verdicts = new ColumnVerdicts()
  expect(verdicts.of(...asked)).toMatchObject({ judged: 0, isPending: true })
  const onJudged = vi.fn()
  const judging = verdicts.judgeWaiting(onJudged)
  // The person has sent the column elsewhere meanwhile.
  const other = ['n', field('Due', { type: 'range', config: { kind: 'date' } }), rows, {}] as const
  verdicts.of(...other)
  await judging
  expect(onJudged).toHaveBeenCalledTimes(2)
  expect(verdicts.of(...other)).toEqual(judgeColumn(...other))
})

test('names become links, or what the person chose for them', () => {
  const buyers = field('Buyer', { type: 'relation', relation_target: 't', multi: true })
  const index = relationNameIndex({
    table_name: 'Customers',
    title_field: 'name',
    names: [
      { name: 'Acme', matches: [{ id: '1' }] },
      { name: 'Twin', matches: [{ id: '2' }, { id: '3' }] },
    ],
  })
  const { rows } = parsed('b\nACME\nAcme; Bolt\nTwin, bolt\n')
  expect(linkSummary('b', buyers, rows, index)).toMatchObject({
    named: 3,
    linked: 1,
    unmatched: [{ name: 'Bolt', lines: [2, 3] }],
    ambiguous: [{ name: 'Twin', lines: [3], count: 2 }],
  })
  const empty = { ...DEFAULT_LINK_CHOICES, unmatched: 'empty' } as const
  expect([
    linkedCell('acme; Bolt', buyers, index, empty),
    linkedCell('acme; Bolt', buyers, index, DEFAULT_LINK_CHOICES),
    linkedCell('Bolt', buyers, index, empty),
    linkedCell('Twin; Acme', buyers, index, empty),
  ]).toEqual(['1', 'acme; Bolt', '', 'Twin; Acme'])
})
