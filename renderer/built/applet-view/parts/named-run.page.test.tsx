import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { button } from '@quendal/design-system/layers/testing/hands'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { noteShown } from '../../applets/trust/while-shown'
import { registerContentHost } from '../../content-host/register'
import { pretendPage } from '../../content-host/testing/pretend-page'
import { AppletHostScope } from '../channels'
import { NamedRun } from './named-run'

test.for([
  ['a stranger’s', 'strangers', 'asks before it goes on'],
  ['a colleague’s', 'organization-1', 'goes on'],
] as const)('%s run that has got an answer: %s, it %s', async ([, organizationId, then]) => {
  freshHost()
  registerContentHost(pretendPage())
  const { channel, emitRun, handed } = pretendHost({ record: { organizationId } })
  noteShown(channel)
  const inputs = [{ name: 'cats', label: 'Do you like cats?', kind: 'text', required: true }]
  emitRun({ requestId: 'run-1' }, { type: 'needs_input', inputs })
  const confirmSpend = vi.fn(async () => false)
  await render(
    <AppletHostScope value={channel}>
      <NamedRun requestId="run-1" confirmSpend={confirmSpend} />
    </AppletHostScope>,
  )
  await page.getByRole('textbox', { name: 'Do you like cats?' }).fill('Yes')
  await button('Answer').click()
  await expect.poll(() => confirmSpend.mock.calls.length + handed.length).toBe(1)
  expect(handed).toEqual(then === 'goes on' ? [{ cats: 'Yes' }] : [])
})
