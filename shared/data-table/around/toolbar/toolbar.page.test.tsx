import { OrvekDataTable } from '@quendal/data-table'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { SavedView } from '@quendal/data-table/rules/views/saved-views'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const START = location.pathname
beforeEach(() => history.pushState(null, '', START))

interface Tree {
  readonly id: string
  readonly name: string
  readonly height: number
}
const TREES: readonly Tree[] = ['Oak', 'Elm', 'Ash'].map((name, at) => ({ id: `t${at}`, name, height: at * 10 }))
const COLUMNS: readonly TableColumn<Tree>[] = [
  { accessorKey: 'name', header: 'Name' },
  { accessorKey: 'height', header: 'Height' },
]
const treeId = ({ id }: Tree) => id

const Trees = (props: Partial<OrvekDataTableProps<Tree>>) => (
  <OrvekDataTable data={TREES} columns={COLUMNS} getRowId={treeId} tableId="trees" selection={false} {...props} />
)
const heads = () =>
  [...document.querySelectorAll<HTMLElement>('th[data-orvek-table-column-id]')].map(
    ({ dataset }) => dataset.orvekTableColumnId,
  )
const param = (name: string) => new URLSearchParams(location.search).get(`table.trees.${name}`)

async function hide(column: string) {
  await click(button('Columns'))
  await click(named('checkbox', `Hide ${column}`))
  await click(button('Apply'))
}

test('Back and Forward lead from one arrangement to the next, and an address opens its own', async () => {
  const first = await render(<Trees />)
  await hide('Height')
  await expect.poll(heads).toEqual(['name'])
  await expect.poll(() => param('view')).toContain('"hidden":["height"]')
  const address = location.href
  history.back()
  await expect.poll(heads).toEqual(['name', 'height'])
  expect(param('view')).toBeNull()
  history.forward()
  await expect.poll(heads).toEqual(['name'])
  await first.unmount()

  history.pushState(null, '', address)
  const copied = await render(<Trees />)
  await expect.poll(heads).toEqual(['name'])
  await copied.unmount()
})

function WithViews({ views: stored }: { views: readonly SavedView[] }) {
  const [views, setViews] = useState(stored)
  return <Trees viewTabsStore={{ views, onChange: setViews }} />
}

const viewOf = (id: string, order: readonly string[]): SavedView => ({
  id,
  label: id,
  snapshot: {
    __kind: 'orvek-table-view',
    version: 1,
    query: { pageSize: 25, search: 'a', anyOf: '', columnFilters: {}, sort: { id: 'name', direction: 'desc' } },
    columns: { order, hidden: ['height'] },
  },
})
const names = () => [...document.querySelectorAll('tr[data-row-id] > td:first-child')].map((cell) => cell.textContent)

test('a saved view brings its search, sort and columns; one Back leaves it, and one with a lost column is refused', async () => {
  await render(<WithViews views={[viewOf('Tall', ['name', 'height']), viewOf('Old', ['name', 'age'])]} />)
  await click(named('tab', 'Tall'))
  await expect.poll(names).toEqual(['Oak', 'Ash'])
  expect(heads()).toEqual(['name'])
  history.back()
  await expect.poll(names).toEqual(['Oak', 'Elm', 'Ash'])
  await expect.poll(heads).toEqual(['name', 'height'])
  await click(named('tab', 'Old'))
  const refusal = 'This saved view refers to unavailable columns: age. The current table was left unchanged.'
  await expect.element(page.getByText(refusal)).toBeVisible()
  expect(names()).toHaveLength(3)
})

test('"Refresh" runs once at a time, and a failure is told', async () => {
  const { promise, reject } = Promise.withResolvers<void>()
  const onRefresh = vi.fn(() => promise)
  await render(<Trees toolbar={{ refresh: { onRefresh }, add: { onAdd() {}, disabled: true } }} />)
  const refresh = button('Refresh')
  await click(refresh)
  refresh.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await expect.element(refresh).toHaveAttribute('aria-busy', 'true')
  reject(new Error('The server is asleep'))
  await expect.element(page.getByText('Refresh failed: The server is asleep')).toBeVisible()
  expect(onRefresh).toHaveBeenCalledTimes(1)
  await expect.element(button('Add')).toBeDisabled()
})

test('where there is little room, the tools lie in one menu, which leads on to the columns', async () => {
  await render(<Trees toolbar={{ overflow: { mode: 'menu' } }} />)
  await expect.element(button('Columns')).not.toBeInTheDocument()
  await click(button('More tools'))
  await click(button('Columns'))
  await expect.element(page.getByRole('dialog', { name: /^Columns/ })).toBeVisible()
})

test('"Clear all filters" keeps columns and sort', async () => {
  await render(<Trees defaultSort={{ id: 'height', direction: 'desc' }} />)
  await page.getByRole('searchbox', { name: 'Search' }).fill('elm')
  await expect.poll(names).toEqual(['Elm'])
  button('Clear all filters').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(names).toEqual(['Ash', 'Elm', 'Oak'])
  // That button is gone, and the keyboard stays with the tools.
  await expect.element(button('Columns')).toHaveFocus()
})

test('no view makes a column narrower than it may be', async () => {
  const view = {
    __kind: 'orvek-table-view',
    version: 1,
    columns: { order: ['name', 'height'], hidden: [], widths: { height: 3 } },
  }
  history.pushState(null, '', `${START}?${new URLSearchParams({ 'table.trees.view': JSON.stringify(view) })}`)
  await render(<Trees />)
  const head = () => document.querySelector<HTMLElement>('th[data-orvek-table-column-id=height]')
  await expect.poll(() => head()?.offsetWidth).toBe(40)
})
