import { registerHostJson } from '@quendal/design-system/host-json'
import { click, named } from '@quendal/design-system/layers/testing/hands'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { resizePage } from '@quendal/testing/page-size'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { CopyControlsSettings } from '../copy-buttons'
import { type LiteColumn, LiteTable, type LiteTableProps } from '.'

interface Order {
  readonly id: string
  readonly client: string
  readonly total: number
}

const ORDERS: Order[] = ['Acme', 'Bolt', 'Core'].map((client, index) => ({
  id: `o${index}`,
  client,
  total: 30 - index,
}))
const COLUMNS: LiteColumn<Order>[] = [
  { accessorKey: 'client', header: 'Client' },
  { accessorKey: 'total', header: 'Total', align: 'right', opensRow: false },
]

const Orders = (props: Partial<LiteTableProps<Order>>) => (
  <LiteTable data={ORDERS} columns={COLUMNS} getRowId={({ id }) => id} ariaLabel="Orders" {...props} />
)

const rows = () => [...document.querySelectorAll<HTMLElement>('[data-lite-row]')]
const clients = () => rows().map((row) => row.querySelector('td')?.textContent)

test('the header sorts by keys, the arrows walk the rows, and Enter opens one', async () => {
  const onRowOpen = vi.fn()
  await render(<Orders onRowOpen={onRowOpen} />)
  named('button', 'Sort by Total').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(clients).toEqual(['Core', 'Bolt', 'Acme'])
  await expect.element(page.getByRole('columnheader', { name: /Total/ })).toHaveAttribute('aria-sort', 'ascending')
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement).toBe(rows()[0])
  await userEvent.keyboard('{End}{ArrowDown}{ArrowUp}{Enter}')
  expect(onRowOpen.mock.calls).toEqual([[ORDERS[1]]])
  expect(rows().map(({ tabIndex }) => tabIndex)).toEqual([-1, 0, -1])
})

test('a nested value is one line of text, and shows the viewer once it is pressed', async () => {
  registerHostJson(({ value }) => <pre data-viewer="">{JSON.stringify(value)}</pre>)
  onTestFinished(() => registerHostJson(undefined))
  const parts = { hull: { length: 9 } }
  await render(
    <LiteTable
      data={[{ id: 'a', parts }]}
      columns={[{ accessorKey: 'parts', header: 'Parts' }]}
      getRowId={({ id }) => id}
    />,
  )
  const viewer = () => document.querySelector('[data-viewer]')?.textContent
  expect(viewer()).toBeUndefined()
  await click(page.getByRole('cell').getByRole('button', { expanded: false }))
  await expect.poll(viewer).toBe(JSON.stringify(parts))
})

test('a press opens a row, but none on a control, in a closed column, or that selects text', async () => {
  const [onRowOpen, toggle] = [vi.fn(), vi.fn()]
  const opened = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  await render(
    <Orders
      onRowOpen={onRowOpen}
      getRowHref={({ id }) => `#${id}`}
      selection={{ has: () => false, toggle, isSelectable: ({ id }) => id !== 'o2' }}
    />,
  )
  await click(named('checkbox', 'Select Acme'))
  await page.getByText('30', { exact: true }).click()
  const name = page.getByText('Bolt', { exact: true }).element()
  document.getSelection()?.selectAllChildren(name)
  const row = rows()[1] as HTMLElement
  row.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  expect([toggle.mock.calls, onRowOpen.mock.calls, page.getByRole('checkbox').elements().length]).toEqual([
    [['o0']],
    [],
    2,
  ])
  document.getSelection()?.removeAllRanges()
  row.dispatchEvent(new MouseEvent('click', { bubbles: true, ctrlKey: true }))
  expect([opened.mock.calls.length, onRowOpen.mock.calls.length]).toEqual([1, 0])
  for (const detail of [1, 2]) row.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
  expect(onRowOpen.mock.calls).toEqual([[ORDERS[1]]])
  opened.mockRestore()
})

test('a row is drawn anew only for what changes of it, and a press does what the latest draw says', async () => {
  const drawn: string[] = []
  const [former, latest] = [vi.fn(), vi.fn()]
  const columns: LiteColumn<Order>[] = [
    {
      accessorKey: 'client',
      cell({ client }) {
        drawn.push(client)
        return client
      },
    },
  ]
  const { rerender } = await render(<Orders columns={columns} selectedKey="o0" onRowOpen={former} />)
  drawn.length = 0
  await rerender(<Orders columns={columns} selectedKey="o2" onRowOpen={latest} />)
  expect(new Set(drawn)).toEqual(new Set(['Acme', 'Core']))
  rows()[1]?.click()
  expect([former.mock.calls, latest.mock.calls]).toEqual([[], [[ORDERS[1]]]])
})

const hostCopy = () => <button type="button">Copy</button>
const seen = (event: Event) => {
  event.preventDefault()
  return (event.target as Element).closest('a')?.getAttribute('href')
}

test('a press on a row follows its own address, whatever its cells hold', async () => {
  const followed = vi.fn()
  const follow = (event: Event) => followed(seen(event))
  document.addEventListener('click', follow)
  const data = [...ORDERS.slice(0, 2), { id: 'o2', client: '', total: 28 }]
  const customer: LiteColumn<Order> = { id: 'customer', cell: () => 'Customer', href: () => '/customer' }
  const { rerender } = await render(
    <Orders data={data} columns={[...COLUMNS, customer]} getRowHref={({ id }) => (id === 'o1' ? null : `/${id}`)} />,
  )
  const press = () => {
    followed.mockClear()
    for (const row of rows()) row.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    return followed.mock.calls.flat().filter(Boolean)
  }
  expect(press()).toEqual(['/o0', '/o2'])
  expect(rows().map((row) => row.hasAttribute('data-opens'))).toEqual([true, false, true])
  await rerender(<Orders data={data} columns={[customer]} getRowHref={({ id }) => `/${id}`} />)
  expect(press()).toEqual(['/o0', '/o1', '/o2'])
  document.removeEventListener('click', follow)
})

test.for([true, false])('Tab reaches one row with all that it holds (rows that open: %s)', async (opens) => {
  const columns: LiteColumn<Order>[] = [
    { accessorKey: 'client', header: 'Client', href: ({ id }) => `#${id}` },
    { id: 'do', customActions: () => <button type="button">Edit</button> },
  ]
  await render(
    <OrvekDataTableHost value={{ CopyControls: hostCopy, defaultCopyPlacement: 'menu' }}>
      <Orders columns={columns} {...(opens && { onRowOpen: () => {} })} />
      <button type="button">After</button>
    </OrvekDataTableHost>,
  )
  await expect.poll(() => page.getByRole('button', { name: 'Copy' }).elements().length).toBe(4)
  const walked = async (count: number) => {
    const names: (string | null | undefined)[] = []
    for (let step = 0; step < count; step++) {
      await userEvent.keyboard('{Tab}')
      names.push(document.activeElement?.textContent)
    }
    return names
  }
  const first = rows()[0]
  first?.focus()
  expect(await walked(4)).toEqual(['Acme', 'Edit', 'Copy', 'After'])
  first?.focus()
  await userEvent.keyboard('{ArrowDown}')
  expect(document.activeElement).toBe(rows()[1])
  expect(await walked(4)).toEqual(['Bolt', 'Edit', 'Copy', 'After'])
})

test('rows come in steps, and as cards on a narrow screen', async () => {
  await resizePage(360, 640)
  const data = Array.from({ length: 60 }, (_, index) => ({ id: `o${index}`, client: `Client ${index}`, total: index }))
  const { rerender } = await render(<Orders data={data} showMore={25.5} />)
  await expect.element(page.getByRole('list', { name: 'Orders' })).toBeVisible()
  const more = page.getByRole('button', { name: 'Show more' })
  const counts = [rows().length]
  while (more.elements().length > 0) {
    ;(more.element() as HTMLElement).click()
    await expect.poll(() => rows().length).toBeGreaterThan(counts.at(-1) ?? 0)
    counts.push(rows().length)
  }
  expect(counts).toEqual([25, 50, 60])
  await rerender(<Orders mobile="scroll" />)
  await expect.element(page.getByRole('table', { name: 'Orders' })).toBeVisible()
})

test('an empty list whose read failed says so', async () => {
  const { rerender } = await render(
    <Orders data={[]} read={{ status: 'error', error: true, what: 'the orders', onRetry: () => {} }} />,
  )
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  expect(page.getByText('Nothing here yet').elements()).toEqual([])
  await rerender(<Orders data={[]} />)
  await expect.element(page.getByText('Nothing here yet')).toBeVisible()
})

test("the page's copy controls get each row, and the list as it is shown", async () => {
  const given: CopyControlsSettings[] = []
  const CopyControls = (settings: CopyControlsSettings) => {
    given.push(settings)
    return null
  }
  await render(
    <OrvekDataTableHost value={{ CopyControls, defaultCopyPlacement: 'menu' }}>
      <Orders showMore={2} defaultSort={{ id: 'total', direction: 'asc' }} />
    </OrvekDataTableHost>,
  )
  await expect.poll(() => new Set(given.map(({ sourceId }) => sourceId)).size).toBe(3)
  const list = given.find(({ sourceId }) => sourceId === 'lite-list')
  expect([list?.label, list?.human?.()]).toEqual([
    'Orders (2 rows)',
    'Client: Core\nTotal: 28\n---\nClient: Bolt\nTotal: 29',
  ])
  expect(list?.agent?.().attributes).toEqual({ visible_count: 2, coverage: 'current-view' })
})
