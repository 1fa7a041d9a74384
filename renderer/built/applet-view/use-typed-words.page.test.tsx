import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { watchPageUse } from '@quendal/kit/presses/page-use'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { askingChannel } from '../applets/trust/asking-channel'
import type { AppletChannels } from './channels'
import { typedWordsOf } from './keepers'
import { useTypedWords } from './use-typed-words'

type Organization = Parameters<typeof useTypedWords>[0]['organization']

const renderersOf = (): AppletChannels => ({
  appletChannel: () => Promise.reject(new Error('No applet is asked for.')),
  renderApplet: () => null,
  close() {},
})

test('what was typed in one organization is there again when the person comes back to it', async () => {
  const working = { in: 'northwind' }
  const organization = { current: () => working.in } as Organization
  const renderers = { northwind: renderersOf(), harbor: renderersOf(), northwindAgain: renderersOf() }
  function Page({ shown }: { shown: keyof typeof renderers }) {
    useTypedWords({ userId: 'ada', organization }, '/', renderers[shown])
    return <input key={shown} aria-label="Place" />
  }
  const field = page.getByLabelText('Place')
  const { rerender } = await render(<Page shown="northwind" />)
  await field.fill('Birchwood Deli')

  working.in = 'harbor'
  // The applet is still that of the former organization.
  await rerender(<Page shown="northwind" />)
  await rerender(<Page shown="harbor" />)
  await expect.element(field).toHaveValue('')
  await field.fill('Quay 3')

  working.in = 'northwind'
  await rerender(<Page shown="harbor" />)
  await rerender(<Page shown="northwindAgain" />)
  await expect.element(field).toHaveValue('Birchwood Deli')
})

test('an applet that saves what is typed does not save it again when the page has reloaded', async () => {
  onTestFinished(watchPageUse())
  const organization = { current: () => 'northwind' } as Organization
  const host = pretendHost({ tables: { orders: [{ note: 'Do not call' }] } })
  const channel = askingChannel({
    channel: host.channel,
    record: PRETEND_RECORD,
    isFramed: false,
  })
  const results: boolean[] = []
  const save = async (note: string) => results.push((await channel.data.update('orders', 'orders-1', { note }, 1)).ok)
  const word = { field: 'text  Note', nth: 0, of: 1, before: '', text: 'Call first' }
  typedWordsOf('ada', organization).write('/note', [word])
  const renderers = renderersOf()
  function Page() {
    useTypedWords({ userId: 'ada', organization }, '/note', renderers)
    return <input aria-label="Note" onChange={({ target }) => void save(target.value)} />
  }
  await render(<Page />)
  const field = page.getByLabelText('Note')
  await expect.element(field).toHaveValue('Call first')
  await expect.poll(() => results).toContain(false)
  expect(host.data.rows('orders')).toMatchObject([{ note: 'Do not call' }])

  await userEvent.click(field)
  await userEvent.keyboard('!')
  await expect.poll(() => host.data.rows('orders')).toMatchObject([{ note: 'Call first!' }])
})
