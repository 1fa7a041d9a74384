import { button, doublePress, named } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { AnnounceRefusal } from '../../contract'
import { AppletFrame } from '../frame/applet-frame'
import { pretendHost } from '../testing/pretend-host'
import { useRows } from './use-rows'

const now = performance.now.bind(performance)
let minutesPassed = 0
performance.now = () => now() + minutesPassed * 60_000

/** Shows whom to telephone next. */
function Calls({ reach }: { readonly reach: string }) {
  const { rows, update, archive } = useRows('calls')
  const [volunteer] = useRows('volunteers').rows
  const [sought, setSought] = useState('')
  const call = rows.find(({ name, status }) => status === 'open' && String(name).includes(sought))
  async function count() {
    for (const minutes of [1, 2]) await update(call?._id ?? '', { minutes }).catch(() => {})
  }
  return (
    <div>
      <input aria-label="Search" value={sought} onChange={({ target }) => setSought(target.value)} />
      <h2>{call ? String(call.name) : 'All done'}</h2>
      <p>{`Volunteer: ${volunteer?.name}`}</p>
      <textarea aria-label="Note" />
      <button type="button" onClick={() => call && void update(call._id, { status: 'reached' })}>
        {reach}
      </button>
      <button type="button" onClick={() => void count()}>
        Count the minutes
      </button>
      <a href="#call">Call</a>
      <button type="button" onClick={() => call && void archive(call._id)}>
        Wrong number
      </button>
    </div>
  )
}

const OPEN = { where: [{ column: 'status', op: 'eq', value: 'open' }] } as const

/** Lists only what is open, and is read again after each answer. */
function Answers() {
  const { rows, update, refresh } = useRows('calls', OPEN)
  const [call] = rows
  const answer = (status: string) => call && update(call._id, { status }).then(refresh)
  return (
    <div>
      <h2>{String(call?.name)}</h2>
      <select aria-label="Answer" value="open" onChange={({ target }) => void answer(target.value)}>
        <option>open</option>
        <option>reached</option>
      </select>
      <button type="button" onClick={() => void answer('reached')}>
        Answered
      </button>
    </div>
  )
}

async function openCalls(reach: string, Draw = Calls) {
  heardConsole()
  const names = ['Mary', 'Pat', 'Bridie', 'Tom', 'Nuala', 'Sean']
  const host = pretendHost({
    tables: { calls: names.map((name) => ({ name, status: 'open', minutes: 0 })), volunteers: [{ name: 'Aoife' }] },
  })
  const { columns } = host.channel.data
  host.channel.data.columns = async (alias) => {
    const read = await columns(alias)
    return read.ok ? { ...read, data: read.data.map((one) => ({ ...one, title: one.key === 'name' })) } : read
  }
  const announce = vi.fn<AnnounceRefusal>()
  await render(
    <AppletFrame host={host.channel} announceRefusal={announce}>
      <Draw reach={reach} />
    </AppletFrame>,
  )
  return {
    host,
    announce,
    reached: () => host.data.rows('calls').flatMap(({ name, status }) => (status === 'reached' ? [name] : [])),
    async colleagueReaches(id: string, next: string) {
      host.data.write('calls', id, { status: 'reached' })
      await expect.element(named('heading', next)).toBeVisible()
    },
  }
}

const press = (name: string) => page.getByRole('button', { name }).click()

test('whoever is on the telephone while a colleague marks the same card is told before their press marks the next one', async () => {
  const { announce, reached, colleagueReaches } = await openCalls('Reached')
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await page.getByLabelText('Note').click()
  await press('Reached')
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(announce.mock.lastCall?.[0].message).toBe('“Pat”: This has come in the place of “Mary”.')
  expect(reached()).toEqual(['Mary'])
  await press('Reached')
  await expect.poll(reached).toEqual(['Mary', 'Pat'])
  minutesPassed += 1
  await colleagueReaches('calls-3', 'Tom')
  await press('Wrong number')
  await expect.poll(() => announce.mock.lastCall?.[0].message).toBe('This has come in the place of “Bridie”.')

  // Whoever has pressed again at once takes whichever comes next.
  minutesPassed += 1
  await colleagueReaches('calls-4', 'Nuala')
  await press('Reached')
  await expect.poll(reached).toEqual(['Mary', 'Pat', 'Bridie', 'Tom', 'Nuala'])
  expect(announce).toHaveBeenCalledTimes(2)
})

test('nobody is told who has looked for the card since, or has only just begun', async () => {
  const { announce, reached, colleagueReaches } = await openCalls('Done')
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await page.getByLabelText('Search').fill('Tom')
  await press('Done')
  await expect.poll(reached).toEqual(['Mary', 'Tom'])
  await page.getByLabelText('Search').fill('')
  await colleagueReaches('calls-2', 'Bridie')
  await press('Done')
  await expect.poll(reached).toEqual(['Mary', 'Pat', 'Bridie', 'Tom'])
  expect(announce).not.toHaveBeenCalled()
})

test('nobody is told who has called by the link of the card since', async () => {
  const { announce, reached, colleagueReaches } = await openCalls('Called')
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await page.getByRole('link', { name: 'Call' }).click()
  minutesPassed += 1
  await press('Called')
  await expect.poll(reached).toEqual(['Mary', 'Pat'])
  expect(announce).not.toHaveBeenCalled()
})

test('nobody is told who has brought the card there by their own answer for the one before', async () => {
  const { host, announce, reached } = await openCalls('', Answers)
  const { list } = host.data.port
  host.data.port.list = async (...asked) => {
    const read = await list(...asked)
    const rows = read.ok ? read.data.rows.filter(({ status }) => status === 'open') : []
    return read.ok ? { ...read, data: { ...read.data, rows } } : read
  }
  await expect.element(named('heading', 'Mary')).toBeVisible()
  minutesPassed += 1
  await page.getByLabelText('Answer').selectOptions('reached')
  await expect.element(named('heading', 'Pat')).toBeVisible()
  minutesPassed += 1
  await press('Answered')
  await expect.poll(reached).toEqual(['Mary', 'Pat'])
  expect(announce).not.toHaveBeenCalled()
})

test('a press that goes on saving is told of another card once, and trying again writes over nobody', async () => {
  const { host, announce, colleagueReaches } = await openCalls('Taken')
  const pat = () => host.data.rows('calls')[1]
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await press('Count the minutes')
  await expect.poll(pat).toMatchObject({ minutes: 2 })
  expect(announce).toHaveBeenCalledTimes(1)

  minutesPassed += 1
  await colleagueReaches('calls-2', 'Bridie')
  await press('Taken')
  await expect.poll(() => announce.mock.calls.length).toBe(2)
  host.data.write('calls', 'calls-3', { status: 'moved away' })
  await expect.element(named('heading', 'Tom')).toBeVisible()
  await announce.mock.lastCall?.[2]?.()
  expect(host.data.rows('calls')[2]?.status).toBe('moved away')
})

test('a double press, of which the first half is told of another card, marks that by neither', async () => {
  const { announce, reached, colleagueReaches } = await openCalls('Spoken to')
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await doublePress(button('Spoken to'))
  await expect.poll(() => announce.mock.calls.length).toBeGreaterThan(0)
  expect(reached()).toEqual(['Mary'])
})
