import { PAGE_CHOSEN_EVENT } from '@quendal/applets/kit/pages/page-chosen-event'
import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { watchPageUse } from '@quendal/kit/presses/page-use'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { askingChannel } from '../applets/trust/asking-channel'
import { savedValues } from '../applets/trust/words-typed-again'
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

test('whoever has looked at another page is shown the longer text that they had typed, but for what was saved or is there again', async () => {
  const toasts = recordToasts()
  const organization = { current: () => 'northwind' } as Organization
  const renderers = renderersOf()
  function Page({ place, kept }: { place: string; kept?: string }) {
    useTypedWords({ userId: 'ada', organization }, place, renderers)
    return place === '/new' && <textarea aria-label="Wishes" defaultValue={kept} />
  }
  const { rerender } = await render(<Page place="/new" />)
  const wishes = page.getByLabelText('Wishes')
  async function lookAway(kept?: string): Promise<void> {
    document.dispatchEvent(new Event(PAGE_CHOSEN_EVENT))
    await rerender(<Page place="/calendar" />)
    await rerender(<Page place="/new" kept={kept} />)
    await wishes.click()
  }
  await wishes.fill('A room with a view of the harbor')
  await lookAway('A room with a view of the harbor')
  expect(toasts).toEqual([])

  await wishes.fill('A quiet room, and breakfast at six')
  savedValues.tell(['A quiet room, and breakfast at six'])
  await lookAway()
  expect(toasts).toEqual([])

  await wishes.fill('A cot, and no stairs if possible')
  await lookAway()
  await expect.element(wishes).toHaveValue('')
  expect(toasts).toMatchObject([['warning', 'Typed here before', {}]])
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

test('whoever comes by a press to where they had typed saves, sends and archives nothing of that', async () => {
  onTestFinished(watchPageUse())
  const organization = { current: () => 'northwind' } as Organization
  const host = pretendHost({ tables: { calls: [{ note: 'Hillside called' }] } })
  const sent: string[] = []
  host.channel.surface.runAction = async (name, input, _by, options) => {
    const refusal = await options?.confirm?.({ category: '', declaredOn: '', name, runs: 'server' }, input)
    if (!refusal) sent.push(name)
    return refusal ?? { ok: true, data: null }
  }
  const confirmSpend = vi.fn(async () => false)
  const { data, surface } = askingChannel({
    channel: host.channel,
    record: PRETEND_RECORD,
    isFramed: false,
    confirmSpend,
  })
  const word = { field: 'text  Call', nth: 0, of: 1, before: '', text: 'Hillside called' }
  typedWordsOf('ada', organization).write('/log', [word])
  const renderers = renderersOf()
  async function save(note: string): Promise<void> {
    await data.create('calls', { note })
    await data.archive('calls', 'calls-1')
    await surface.runAction('message.send', { note }, 'person')
  }
  function Log() {
    useTypedWords({ userId: 'ada', organization }, '/log', renderers)
    return <input aria-label="Call" onChange={({ target }) => void save(target.value)} />
  }
  function Tabs() {
    const [isOpen, setOpen] = useState(false)
    return isOpen ? (
      <Log />
    ) : (
      <button type="button" onClick={() => setOpen(true)}>
        Log
      </button>
    )
  }
  await render(<Tabs />)
  await page.getByRole('button', { name: 'Log' }).click()
  await expect.element(page.getByLabelText('Call')).toHaveValue('Hillside called')
  await expect.poll(() => [...sent, ...confirmSpend.mock.calls]).toHaveLength(1)
  expect(sent).toEqual([])
  expect(host.data.rows('calls')).toHaveLength(1)
})

test('what was typed in a field that has another name since is shown at the next press', async () => {
  const organization = { current: () => 'northwind' } as Organization
  const typed = (field: string, text: string) => ({ field, nth: 0, of: 1, before: '', text })
  typedWordsOf('ada', organization).write('/visits', [
    typed('text  Place', 'The market of Nakuru'),
    typed('text  Note', 'Mama Wanjiru pays on Friday'),
  ])
  const renderers = renderersOf()
  function Visit() {
    useTypedWords({ userId: 'ada', organization }, '/visits', renderers)
    return (
      <>
        <input aria-label="Place" />
        <input aria-label="Remarks" />
      </>
    )
  }
  await render(<Visit />)
  await expect.element(page.getByLabelText('Place')).toHaveValue('The market of Nakuru')
  await page.getByLabelText('Remarks').click()
  await expect.element(page.getByText('“Mama Wanjiru pays on Friday”', { exact: true })).toBeVisible()
  expect(typedWordsOf('ada', organization).read('/visits')).toMatchObject([{ text: 'The market of Nakuru' }])
})

test('nothing is said of a choice, or of a text that the page shows in another place since', async () => {
  const toasts = recordToasts()
  const organization = { current: () => 'northwind' } as Organization
  const typed = (field: string, text: string) => ({ field, nth: 0, of: 1, before: '', text })
  typedWordsOf('ada', organization).write('/notices', [
    typed('select-one  Church', crypto.randomUUID()),
    typed('textarea  Notice', 'Confirmation on Sunday.\nParents meet at ten.'),
  ])
  const renderers = renderersOf()
  function Notices() {
    useTypedWords({ userId: 'ada', organization }, '/notices', renderers)
    return (
      <>
        <p className="whitespace-pre-line">{'Confirmation on Sunday.\nParents meet at ten.'}</p>
        <button type="button">Edit</button>
      </>
    )
  }
  await render(<Notices />)
  await page.getByRole('button', { name: 'Edit' }).click()
  expect([typedWordsOf('ada', organization).read('/notices'), toasts]).toEqual([[], []])
})

test('what an applet has saved already is not typed again', async () => {
  const organization = { current: () => 'northwind' } as Organization
  const host = pretendHost({ tables: { calls: [{ note: '' }] } })
  const { data } = askingChannel({ channel: host.channel, record: PRETEND_RECORD, isFramed: false })
  const renderers = renderersOf()
  function Log() {
    useTypedWords({ userId: 'ada', organization }, '/calls', renderers)
    return (
      <>
        <input aria-label="Call" onChange={({ target }) => void data.create('calls', { note: target.value })} />
        <input aria-label="Reply" />
      </>
    )
  }
  await render(<Log />)
  await page.getByLabelText('Call').fill('Hillside called')
  await page.getByLabelText('Reply').fill('Half a thought')
  const kept = () => typedWordsOf('ada', organization).read('/calls')
  await expect.poll(() => kept().map(({ text }) => text)).toEqual(['Half a thought'])
})
