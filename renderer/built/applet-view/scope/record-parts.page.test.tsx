import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { click, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { pretendStore } from '@quendal/records-ui/testing/pretend-store'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletMount } from '../../applets/mount/applet-mount'
import { TasksBlock } from './blocks'
import { provideAppletModules } from './modules'

const SOURCE = `import { useState } from 'react'
  import { RecordAddressPick } from '@quendal/records-ui'
  import { TableChooser } from '@quendal/records-ui/pickers'
  export default function Picked() {
    const [table, setTable] = useState()
    const [record, setRecord] = useState()
    return <>
      <TableChooser value={table} onChange={setTable} />
      {table && <RecordAddressPick tableId={table} address={record} onChange={setRecord} />}
      <p>Code has {JSON.stringify(record?._meta ?? record ?? null)}</p>
    </>
  }`

async function showApplet(organizationId: string) {
  heardConsole()
  const store = pretendStore()
  provideAppletModules({ dataSource: store.dataSource, userId: 'ada' })
  const record = { ...PRETEND_RECORD, organizationId, entry: 'app.tsx', files: { 'app.tsx': SOURCE } }
  const { channel } = pretendHost({ record })
  const viewer = async () => ({ ...(await channel.viewer()), organizationIds: ['org', 'elsewhere'] })
  await render(<AppletMount channel={{ ...channel, viewer }} scope={{}} options={{}} />)
  await click(named('combobox', 'Table'))
}

test('code of an applet lets its viewer pick a record, and gets that one', async () => {
  await showApplet('org')
  await page.getByRole('option', { name: /^Customers/ }).click()
  await click(named('combobox', 'Pick for Record'))
  await page.getByRole('option', { name: 'Acme' }).click()
  await expect.element(page.getByText(/^Code has .*Acme/)).toBeVisible()
})

test("an applet's code has no tables of its viewer's other organizations on its page", async () => {
  await showApplet('elsewhere')
  await expect.element(page.getByText('No match.')).toBeVisible()
  expect(page.getByRole('option').elements()).toEqual([])
})

test('code of an applet draws a checklist from the task lines of a text', async () => {
  await render(<TasksBlock content={'- [ ] Dig\n- [x] Fill'} />)
  await expect.element(page.getByRole('checkbox', { name: 'Dig' })).toBeVisible()
  await expect.element(page.getByRole('checkbox', { name: 'Fill' })).toBeChecked()
})
