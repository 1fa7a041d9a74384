import { click, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { refused } from '@quendal/records/testing/scripted-store'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordAddressPick } from '../record-entry'
import { pretendStore } from '../testing/pretend-store'
import { TableChooser, TableRecordsScope } from '.'
import RecordPickerBody, { NO_RECORDS_HERE } from './record-picker-body'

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

test('without a store around the text, there is only the way back', async () => {
  const onCancel = vi.fn()
  await render(<RecordPickerBody onPick={() => {}} onCancel={onCancel} />)
  await expect.element(page.getByText(NO_RECORDS_HERE)).toBeVisible()
  await expect.element(named('button', 'Insert')).toBeDisabled()
  await named('button', 'Cancel').click()
  expect(onCancel).toHaveBeenCalledOnce()
})
