import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { parseKpiBoard } from '../../site-data/kpi-board'
import { KpiBoardView } from '.'

const WEEK = { week_start: '2026-03-02' }
const board = (...tables: object[]) =>
  parseKpiBoard({ ...WEEK, tables }) ?? { weekStart: null, tables: [], owedTables: [], owed: null }
const table = (id: string, more: object = {}) => ({
  table_id: id,
  title: id,
  total: 1200,
  path: `/workspace/${id}`,
  ...more,
})

const show = (kpis: ReturnType<typeof board>, admin = false) =>
  render(<KpiBoardView kpis={kpis} linkBase="/north" admin={admin} mainOrigin="https://www.example" />)

test.for([
  ['fewer than last week', { weeks: [1, 5, 3], this_week: 3, last_week: 5 }, '-2 vs last week'],
  ['as many', { weeks: [3, 3], this_week: 3, last_week: 3 }, '+0 vs last week'],
  ['no weeks to compare', { this_week: 3 }, '3 new this week'],
  ['words of its own', { label: 'Billed', value: 120050, unit: 'money', hint: 'since Monday' }, 'since Monday'],
] as const)('a tile with %s', async ([, more, hint]) => {
  await show(board(table('orders', more)))
  await expect.element(page.getByText(hint, { exact: true }).first()).toBeVisible()
})

test('tables lead to the site, other numbers to the web site; the first with several statuses has its split', async () => {
  const statuses = (...labels: string[]) => ({ statuses: labels.map((label) => ({ label, count: 2 })) })
  const { container } = await show(
    board(
      table('orders', statuses('Open')),
      table('repairs', statuses('Open', 'Done')),
      table('visits', statuses('To come', 'Past', 'Missed')),
      { source: 'appointments', path: '/appointments', title: 'Appointments' },
    ),
  )
  const links = [...container.querySelectorAll('a')].map((link) => link.getAttribute('href'))
  expect(links).toEqual([
    ...['orders', 'repairs', 'visits'].map((id) => `/north/workspace/${id}`),
    'https://www.example/appointments',
    '/north/workspace/repairs',
  ])
  await expect.element(page.getByText('Week of Mar 2')).toBeVisible()
  await expect.element(page.getByRole('heading', { name: 'repairs by status' })).toBeVisible()
})

test('without tables only an administrator is sent to the Hub', async () => {
  const { rerender } = await show(board())
  await expect.element(page.getByText('Numbers')).toBeVisible()
  expect(page.getByRole('link').elements()).toEqual([])
  await rerender(<KpiBoardView kpis={board()} linkBase="" admin mainOrigin="https://www.example" />)
  await expect
    .element(page.getByRole('link', { name: 'Open the Hub' }))
    .toHaveAttribute('href', 'https://www.example/hub')
})
