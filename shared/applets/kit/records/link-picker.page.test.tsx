import { click, named } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletFrame } from '../frame/applet-frame'
import { pretendHost } from '../testing/pretend-host'
import { LinkPicker } from './link-picker'

test('a row is found by its letters without their accents', async () => {
  const { channel } = pretendHost({ tables: { customers: [{ name: 'Birchwood Deli' }, { name: 'Café Émile' }] } })
  const { data } = channel
  const { columns } = data
  data.columns = async (alias) => {
    const read = await columns(alias)
    return read.ok ? { ...read, data: read.data.map((column) => ({ ...column, title: true })) } : read
  }
  const choose = vi.fn()
  await render(
    <AppletFrame host={channel}>
      <LinkPicker source="customers" name="Customer" value={null} onValueChange={choose} />
    </AppletFrame>,
  )
  await click(named('combobox', 'Customer'))
  await userEvent.keyboard('cafe')
  await click(page.getByRole('option'))
  await expect.poll(() => choose.mock.calls.flat(2)).toMatchObject([{ label: 'Café Émile' }])
})
