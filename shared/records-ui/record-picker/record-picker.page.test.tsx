import { click, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { refused } from '@quendal/records/testing/scripted-store'
import { announceHostLoader, registerKindHost } from '@quendal/rich-content/host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordAddressPick } from '../record-entry'
import { pretendStore } from '../testing/pretend-store'
import { TableChooser, TableRecordsScope } from '.'
import RecordPickerBody, { NO_RECORDS_HERE } from './record-picker-body'
import { homeTablesOf } from './table-entries'

beforeEach(() => void heardConsole())

test('several choosers read the tables once; a refused read is asked again', async () => {
  const store = pretendStore()
  const onChange = vi.fn()
  const choosers = (key: string) =>
    ['a', 'b', 'c'].map((id) => (
      <TableChooser
        key={key + id}
        dataSource={store.dataSource}
        value={id === 'b' ? 'gone' : null}
        onChange={onChange}
      />
    ))
  store.refuseHome(refused('42501', { message: 'You may not see this.' }))
  const { rerender } = await render(choosers('first'))
  await expect.element(page.getByText(/You may not see this\./).first()).toBeVisible()
  store.refuseHome(undefined)
  await rerender(choosers('second'))
  await expect.element(page.getByText('This table is archived or not shared with you.')).toBeVisible()
  expect(store.argsOf('data_home')).toHaveLength(2)
  await click(page.getByRole('combobox').first())
  await page.getByRole('option', { name: /^Orders/ }).click()
  expect(onChange.mock.calls).toEqual([[store.orders.id]])
})

test('opening the list of tables reads it again after a failure', async () => {
  const store = pretendStore()
  store.refuseHome(refused('', { message: 'Load failed' }))
  await render(<TableChooser dataSource={store.dataSource} onChange={() => {}} />)
  await expect.element(page.getByText(/Try again in a moment\./)).toBeVisible()
  store.refuseHome(undefined)
  await click(named('combobox', 'Table'))
  await expect.element(page.getByRole('option', { name: /^Orders/ })).toBeVisible()
  expect(page.getByText(/Try again in a moment\./).elements()).toEqual([])
})

test('the records of a table are read in the organization where it lives', async () => {
  const store = pretendStore()
  await render(
    <TableRecordsScope dataSource={store.dataSource} userId="ada" tableId={store.customers.id} unavailable="Gone">
      <RecordAddressPick tableId={store.customers.id} onChange={() => {}} />
    </TableRecordsScope>,
  )
  await click(named('combobox', 'Pick for Record'))
  await expect.element(page.getByRole('option', { name: 'Acme' })).toBeVisible()
})

test('a table that names no organization has no records to read', async () => {
  const store = pretendStore()
  const rows = homeTablesOf({ tables: [{ table_id: store.customers.id }] })
  await render(
    <TableRecordsScope
      dataSource={store.dataSource}
      tableId={store.customers.id}
      tables={{ loading: false, rows }}
      unavailable="Gone"
    >
      Records
    </TableRecordsScope>,
  )
  await expect.element(page.getByText('Gone')).toBeVisible()
})

test('once the page around has come, a table is chosen, then a record of it, which goes into the text', async () => {
  const store = pretendStore()
  const client = { schema: () => ({ rpc: store.dataSource.rpc }) }
  let takeBack = () => {}
  announceHostLoader({
    async load() {
      takeBack = registerKindHost({ kindDataClient: () => client as never, kindViewer: { actorId: () => 'ada' } })
    },
  })
  const onPick = vi.fn()
  await render(<RecordPickerBody onPick={onPick} onCancel={() => {}} />)
  const insert = named('button', 'Insert')
  const choose = async (name: string, option: string | RegExp) => {
    await click(named('combobox', name))
    await page.getByRole('option', { name: option }).click()
  }
  await choose('Table', /^Customers/)
  await choose('Pick for Record', 'Bolt')
  await expect.element(insert).toBeEnabled()
  await choose('Table', /^Orders/)
  await expect.element(insert).toBeDisabled()
  await choose('Pick for Record', 'Order 1')
  await insert.click()
  const [order] = store.orders.rows
  expect(onPick.mock.calls).toMatchObject([[{ _record_id: order?.id, table_id: store.orders.id, label: 'Order 1' }]])
  takeBack()
})

test('a table whose place could not be read is looked for again when it is chosen again', async () => {
  const store = pretendStore()
  let isLost = true
  const rpc: typeof store.dataSource.rpc = async (door, ...rest) =>
    door === 'record_place' && isLost
      ? { data: null, error: { code: '', message: 'Load failed' } }
      : store.dataSource.rpc(door, ...rest)
  const takeBack = registerKindHost({ kindDataClient: () => ({ schema: () => ({ rpc }) }) as never })
  await render(<RecordPickerBody onPick={() => {}} onCancel={() => {}} />)
  const choose = async () => {
    await click(named('combobox', 'Table'))
    await page.getByRole('option', { name: /^Customers/ }).click()
  }
  await choose()
  await expect.element(page.getByText(/^The records of this table could not be reached/)).toBeVisible()
  isLost = false
  await choose()
  await expect.element(named('combobox', 'Pick for Record')).toBeVisible()
  takeBack()
})

test('without a store around the text, there is only the way back', async () => {
  const onCancel = vi.fn()
  await render(<RecordPickerBody onPick={() => {}} onCancel={onCancel} />)
  await expect.element(page.getByText(NO_RECORDS_HERE)).toBeVisible()
  await expect.element(named('button', 'Insert')).toBeDisabled()
  await named('button', 'Cancel').click()
  expect(onCancel).toHaveBeenCalledOnce()
})
