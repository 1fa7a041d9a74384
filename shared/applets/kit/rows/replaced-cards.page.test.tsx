import { named } from '@quendal/design-system/layers/testing/hands'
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
function Calls() {
  const { rows, update, archive } = useRows('calls')
  const [volunteer] = useRows('volunteers').rows
  const [sought, setSought] = useState('')
  const call = rows.find(({ name, status }) => status === 'open' && String(name).includes(sought))
  return (
    <div>
      <input aria-label="Search" value={sought} onChange={({ target }) => setSought(target.value)} />
      <h2>{call ? String(call.name) : 'All done'}</h2>
      <p>{`Volunteer: ${volunteer?.name}`}</p>
      <textarea aria-label="Note" />
      <button type="button" onClick={() => call && void update(call._id, { status: 'reached' })}>
        Reached
      </button>
      <button type="button" onClick={() => call && void archive(call._id)}>
        Wrong number
      </button>
    </div>
  )
}

async function openCalls() {
  heardConsole()
  const names = ['Mary', 'Pat', 'Bridie', 'Tom']
  const host = pretendHost({
    tables: { calls: names.map((name) => ({ name, status: 'open' })), volunteers: [{ name: 'Aoife' }] },
  })
  const { columns } = host.channel.data
  host.channel.data.columns = async (alias) => {
    const read = await columns(alias)
    return read.ok ? { ...read, data: read.data.map((one) => ({ ...one, title: one.key === 'name' })) } : read
  }
  const announce = vi.fn<AnnounceRefusal>()
  await render(
    <AppletFrame host={host.channel} announceRefusal={announce}>
      <Calls />
    </AppletFrame>,
  )
  return {
    announce,
    reached: () => host.data.rows('calls').flatMap(({ name, status }) => (status === 'reached' ? [name] : [])),
    async colleagueReaches(id: string, next: string) {
      host.data.write('calls', id, { status: 'reached' })
      await expect.element(named('heading', next)).toBeVisible()
    },
  }
}

const press = (name = 'Reached') => page.getByRole('button', { name }).click()

test('whoever is on the telephone while a colleague marks the same card is told before their press marks the next one', async () => {
  const { announce, reached, colleagueReaches } = await openCalls()
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await page.getByLabelText('Note').click()
  await press()
  await expect.poll(() => announce.mock.calls.length).toBe(1)
  expect(announce.mock.lastCall?.[0].message).toBe('“Pat”: This has come in the place of “Mary”.')
  expect(reached()).toEqual(['Mary'])
  await press()
  await expect.poll(reached).toEqual(['Mary', 'Pat'])
  minutesPassed += 1
  await colleagueReaches('calls-3', 'Tom')
  await press('Wrong number')
  await expect.poll(() => announce.mock.lastCall?.[0].message).toBe('This has come in the place of “Bridie”.')
})

test('nobody is told who has looked for the card since, or has only just begun', async () => {
  const { announce, reached, colleagueReaches } = await openCalls()
  minutesPassed += 1
  await colleagueReaches('calls-1', 'Pat')
  await page.getByLabelText('Search').fill('Tom')
  await press()
  await expect.poll(reached).toEqual(['Mary', 'Tom'])
  await page.getByLabelText('Search').fill('')
  await colleagueReaches('calls-2', 'Bridie')
  await press()
  await expect.poll(reached).toEqual(['Mary', 'Pat', 'Bridie', 'Tom'])
  expect(announce).not.toHaveBeenCalled()
})
