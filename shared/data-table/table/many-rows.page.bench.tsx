/*
 * Times large tables and counts what they draw. Each benchmark renders tables of generated data
 * and reports figures beside their expected bounds; some first drive a table by keyboard, by a
 * paste or through its query state. The selectors search the whole document, so a table that was
 * stepped through is unmounted before the next one is rendered. The last benchmark holds the query
 * state itself, and divides the time the table takes to answer by that of a bare loop over the
 * same rows.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { firstQueryState } from '@quendal/data-table/model/rows/use-table-query'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Order {
  readonly id: string
  readonly [field: string]: string
}

/**
 * The keys f0, f1 and so on are the ones that ordersOf writes, so a sheet of 200 columns needs
 * orders of 200 fields.
 */
const columnsOf = (count: number): readonly TableColumn<Order>[] =>
  Array.from({ length: count }, (_, at) => ({ accessorKey: `f${at}`, header: `Field ${at}`, editable: 'string' }))
/**
 * Order 3 has the id "o3" and reads "0 of 3" in f0, so no two fields hold the same text.
 */
const ordersOf = (count: number, fields = 8): readonly Order[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `o${at}`,
    ...Object.fromEntries(Array.from({ length: fields }, (_value, field) => [`f${field}`, `${field} of ${at}`])),
  }))
const orderId = ({ id }: Order) => id
const count = (selector: string) => document.querySelectorAll(selector).length

interface SheetProps {
  rows: readonly Order[]
  columns?: readonly TableColumn<Order>[]
  onSave?(): void
}

const Sheet = ({ rows, columns = columnsOf(8), onSave }: SheetProps) => (
  <div style={{ height: 500, width: 1000, display: 'flex', flexDirection: 'column' }}>
    <OrvekDataTable
      data={rows}
      columns={columns}
      getRowId={orderId}
      pageSize={0}
      foldColumns={false}
      spreadsheet
      editing={{ enabled: true, autoSave: true, onSave }}
    />
  </div>
)

const focusFirstCell = () => userEvent.click(document.querySelector('[data-orvek-cell-col]') as Element)

/**
 * The first arrow is pressed before the clock starts, so what only a first move costs stays out of
 * the four timed steps.
 */
async function stepWith(rows: number) {
  const { unmount } = await render(<Sheet rows={ordersOf(rows)} />)
  await focusFirstCell()
  await userEvent.keyboard('{ArrowDown}')
  const step = await timeOf(() => userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}'))
  await unmount()
  return step
}

benchmark('A data table of 10,000 rows', async (row) => {
  // These are awaited from left to right, so the table of 100 rows is gone before the one of
  // 10,000 is drawn.
  const [small, large] = [await stepWith(100), await stepWith(10_000)]
  row('a step of the keyboard, against 100 rows', ratio(large, small), 'about 1×')

  let saves = 0
  const rows = ordersOf(10_000)
  const { unmount } = await render(<Sheet rows={rows} onSave={() => saves++} />)
  row('rows that it draws in a box of 18', count('tr[data-row-id]'), 'at most 30')
  await focusFirstCell()
  const clip = new DataTransfer()
  // One line for each of the 10,000 rows, with five cells between tabs, makes 50,000 cells.
  clip.setData('text/plain', rows.map(() => 'a\tb\tc\td\te').join('\n'))
  const paste = new ClipboardEvent('paste', { clipboardData: clip, bubbles: true, cancelable: true })
  // The event goes to whatever has the focus, which is why a cell is clicked first. It bubbles, so
  // listeners further up can hear it.
  document.activeElement?.dispatchEvent(paste)
  // Gives work that the paste put off a turn of the event loop before the saves are counted.
  await new Promise((resolve) => setTimeout(resolve))
  row('writes for 50,000 pasted cells', saves, 1)
  await unmount()
})

benchmark('A data table of 200 columns', async (row) => {
  await render(<Sheet rows={ordersOf(10, 200)} columns={columnsOf(200)} />)
  row('cells that it draws of a row in a box of 10', count('[data-row-id="o0"] > td'), 'at most 25')
})

benchmark('50 data tables of ten rows on one page', async (row) => {
  const rows = ordersOf(10)
  await render(Array.from({ length: 50 }, (_, at) => <Sheet key={String(at)} rows={rows} />))
  // Search inputs are left out of the count; an input of another type adds to it.
  const parts =
    '[role="menu"], [role="dialog"], [role="tooltip"], [data-orvek-cell-editor="open"], input:not([type="search"])'
  row('menus, tips and editors that they mount before one is approached', count(parts), 0)
})

const HUNDRED_THOUSAND = 100_000

interface Sale {
  readonly id: string
  readonly client: string
  readonly total: number
  readonly due: string
}
const SALES: readonly TableColumn<Sale>[] = [
  { accessorKey: 'id', header: 'Sale' },
  { accessorKey: 'client', header: 'Client' },
  { accessorKey: 'total', header: 'Total', format: { id: 'currency' } },
  { accessorKey: 'due', header: 'Due', format: { id: 'date' } },
]
/**
 * The factors have no divisor in common with the 5000 and 100,000, so the values are scattered yet
 * the same on each run: row 1 is "Client 2919" with a total of 4729. In 100,000 rows each of the
 * 5,000 clients comes up 20 times. Days past the end of a month roll over, so row 31 is due on the
 * first of February.
 */
const salesOf = (count: number): readonly Sale[] =>
  Array.from({ length: count }, (_, at) => ({
    id: `SO-${at}`,
    client: `Client ${(at * 7919) % 5000}`,
    total: (at * 104_729) % 100_000,
    due: new Date(Date.UTC(2020, 0, 1 + (at % 1500))).toISOString().slice(0, 10),
  }))
const saleId = ({ id }: Sale) => id

/** Until the table shows the answer to what was asked last. */
async function settled() {
  // No table at all counts as busy, so this also waits for the first one to appear.
  const isBusy = () => document.querySelector('table')?.hasAttribute('aria-busy') ?? true
  while (isBusy()) await new Promise(requestAnimationFrame)
}

benchmark('A data table of 100,000 rows, against a bare loop over them', async (row) => {
  const rows = salesOf(HUNDRED_THOUSAND)
  // Does nothing until Sales renders and puts its own setter here.
  let ask: (state: Partial<TableQueryState>) => void = () => {}
  function Sales() {
    const [state, setState] = useState(firstQueryState<Sale>({}))
    // flushSync commits the state before ask returns, so the first look of settled is at a table
    // rendered for this question. The part is merged into the state, so an earlier search stays
    // until a later call replaces it.
    ask = (part) => flushSync(() => setState((now) => ({ ...now, ...part })))
    return (
      <OrvekDataTable
        data={rows}
        columns={SALES}
        getRowId={saleId}
        query={{ mode: 'controlled-local', state, onStateChange: setState }}
      />
    )
  }
  await render(<Sales />)
  await settled()
  const asked = (state: Partial<TableQueryState>) =>
    timeOf(async () => {
      ask(state)
      await settled()
    }, 1)
  // Only the values are lowered, so the text must come in lower case. "client 12" finds clients
  // 12, 120 to 129 and 1200 to 1299: 111 names of 20 rows each, or 2,220 rows.
  const bareSearch = (text: string) => () =>
    rows.filter((sale) => Object.values(sale).some((value) => String(value).toLowerCase().includes(text)))
  const { compare } = new Intl.Collator(undefined, { numeric: true })
  // toSorted makes a copy, which leaves the array that the mounted table was given in its order.
  const bareSort = () => rows.toSorted((one, other) => compare(one.client, other.client))

  const search = await timeOf(bareSearch('client 12'), 3)
  row('the first search', ratio(await asked({ search: 'client 1' }), search), 'at most 4×')
  row('the next letter', ratio(await asked({ search: 'client 12' }), search), 'at most 4×')
  const sort = await timeOf(bareSort, 3)
  row('a sort', ratio(await asked({ search: '', sort: { id: 'client', direction: 'asc' } }), sort), 'at most 4×')
})
