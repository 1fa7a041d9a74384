import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { click, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { pretendStore } from '@quendal/records-ui/testing/pretend-store'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletMount } from '../../applets/mount/applet-mount'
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

test('code of an applet lets its viewer pick a record, and gets that one', async () => {
  heardConsole()
  const store = pretendStore()
  provideAppletModules({ dataSource: store.dataSource, userId: 'ada', organizationId: 'northwind' })
  const record = { ...PRETEND_RECORD, entry: 'app.tsx', files: { 'app.tsx': SOURCE } }
  await render(<AppletMount channel={pretendHost({ record }).channel} scope={{}} options={{}} />)
  await click(named('combobox', 'Table'))
  await page.getByRole('option', { name: /^Customers/ }).click()
  await click(named('combobox', 'Pick for Record'))
  await page.getByRole('option', { name: 'Acme' }).click()
  await expect.element(page.getByText(/^Code has .*Acme/)).toBeVisible()
})
