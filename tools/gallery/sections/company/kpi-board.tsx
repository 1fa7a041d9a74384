/*
 * Draws the company numbers board in four states: full, without weekly history, empty, and empty
 * for an administrator. The samples are raw tables that go through the same parser, and the view
 * gets what it returns. This happens while the module loads, so a sample that can't be read stops
 * the section before anything is drawn.
 */
import { KpiBoardView } from '../../../../renderer/built/company-page/kpi-board'
import { type KpiBoardData, parseKpiBoard } from '../../../../renderer/built/site-data/kpi-board'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Company numbers'

const board = (...tables: readonly object[]): KpiBoardData => {
  // The week and the owed tables are the same for each board, even one without tables.
  const read = parseKpiBoard({ week_start: '2026-03-02', tables, owed_tables: ['invoices'] })
  if (!read) throw new Error('The sample numbers could not be read.')
  return read
}

/**
 * The last two weeks repeat last_week and this_week: 30, then 34.
 */
const ORDERS = {
  table_id: 'orders',
  title: 'Orders',
  total: 1204,
  this_week: 34,
  last_week: 30,
  weeks: [12, 15, 11, 18, 24, 21, 30, 34],
  path: '/workspace/orders',
}
/**
 * The statuses add up to the total: 300 + 61 + 20 = 381.
 */
const INVOICES = {
  table_id: 'invoices',
  title: 'Invoices',
  total: 381,
  this_week: 9,
  last_week: 14,
  weeks: [8, 9, 7, 12, 10, 11, 14, 9],
  path: '/workspace/invoices',
  statuses: [
    { label: 'Paid', count: 300 },
    { label: 'Open', count: 61 },
    { label: 'Late', count: 20 },
  ],
}
const BILLED = {
  table_id: 'billed',
  title: 'Billed',
  label: 'Billed this month',
  value: 8_412_050,
  unit: 'money',
  hint: 'since March 1',
}
const VISITS = { source: 'appointments', title: 'Appointments', total: 17, this_week: 5, path: '/appointments' }

/**
 * The first example sets owed after the spread, so it replaces whatever the parser returned there.
 */
const EXAMPLES: readonly { title: string; kpis: KpiBoardData; admin?: boolean }[] = [
  {
    title: 'Week by week',
    kpis: { ...board(ORDERS, INVOICES, BILLED, VISITS), owed: [{ currency: 'USD', amount: 186_400 }] },
  },
  {
    title: 'This week alone, with long names',
    kpis: board(
      VISITS,
      { ...ORDERS, title: LONG_NAME, weeks: [] },
      { ...INVOICES, title: 'الفواتير المفتوحة', weeks: [] },
    ),
  },
  { title: 'Empty', kpis: board() },
  { title: 'Empty, for an administrator', kpis: board(), admin: true },
]

export default function CompanyNumbers() {
  return EXAMPLES.map(({ title: name, kpis, admin = false }) => (
    <Example key={name} title={name} className="block">
      <KpiBoardView kpis={kpis} linkBase="" admin={admin} />
    </Example>
  ))
}
