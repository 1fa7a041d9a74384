import { button, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { KeptJobRun } from '../../contract'
import { AppletFrame } from '../frame/applet-frame'
import { JobButton } from '../job-button/job-button'
import { JobOutput } from '../jobs/job-output'
import { useJob } from '../jobs/use-job'
import { pretendHost } from '../testing/pretend-host'
import { useAction } from '../values/use-action'
import { WritingBox } from '../writing-box/writing-box'
import { Link } from './link'
import { Pages } from './pages'
import { usePage } from './use-page'

beforeEach(() => localStorage.clear())

const IDS = { Ann: '7a7a7a7a-1111-4111-8111-111111111111', Bob: '8b8b8b8b-1111-4111-8111-111111111111' }

/** Written without a thought of the next customer, as many are. */
function Customer() {
  const { params } = usePage()
  const job = useJob('note')
  const [reply, setReply] = useState('')
  const send = useAction('send')
  const [note, setNote] = useState('')
  const [search, setSearch] = useState('')
  return (
    <>
      <input aria-label="Search" value={search} onChange={({ target }) => setSearch(target.value)} />
      {Object.entries(IDS).map(([name, id]) => (
        <Link key={id} to={`/customers/${id}`}>
          {name}
        </Link>
      ))}
      <Link to="/">All</Link>
      <h2>{Object.entries(IDS).find(([, id]) => id === params.id)?.[0]}</h2>
      <JobButton job={job} label="Write a reply" onDone={({ text }) => setReply(text)} />
      <JobOutput job={job} />
      <textarea aria-label="Reply" value={reply} onChange={({ target }) => setReply(target.value)} />
      <button type="button" onClick={() => void send.run({ to: params.id })}>
        Send
      </button>
      {send.status === 'ready' && <p>Sent.</p>}
      <WritingBox label="Note" value={note} onValueChange={setNote} />
    </>
  )
}

const PAGES = [
  { path: '/', title: 'Customers', file: 'list' },
  { path: '/customers/:id', title: '', file: 'customer', parent: '/' },
]
const COMPONENTS = { list: () => <Link to={`/customers/${IDS.Bob}`}>Bob</Link>, customer: Customer }

async function openAnn() {
  const host = pretendHost({ record: { pages: PAGES } })
  let route = { path: ['customers', IDS.Ann], params: {} }
  host.channel.nav.current = async () => route
  host.channel.nav.go = async (to) => {
    route = { path: to.split('/').filter(Boolean), params: {} }
    host.emit('nav', route)
  }
  const kept = new Map<string, KeptJobRun>()
  const jobRuns = {
    read: async (_: string, key: string) => kept.get(key),
    write: async (_: string, key: string, run: KeptJobRun) => void kept.set(key, run),
  }
  await render(
    <AppletFrame host={host.channel} jobRuns={jobRuns} viewerPays={false}>
      <Pages components={COMPONENTS} />
    </AppletFrame>,
  )
  return host
}

const goTo = async (...names: readonly string[]) => {
  for (const name of names) await page.getByRole('link', { name }).click()
  await expect.element(page.getByRole('heading', { name: names.at(-1) ?? '' })).toBeVisible()
}
const reply = () => named('textbox', 'Reply')
const ends = [{ type: 'text', delta: 'Dear Ann' } as const, { type: 'result', envelope: null } as const]

test.for([[['Bob']], [['All', 'Bob']]])(
  'a reply that an agent writes for one customer is there when they are opened again, and not with the next: %s',
  async ([way = []]) => {
    const host = await openAnn()
    await button('Write a reply').click()
    await expect.poll(() => host.started).toHaveLength(1)
    await goTo(...way)
    host.answers.set('run-1', { status: 'completed', text: 'Dear Ann', envelope: null })
    host.emitRun({ requestId: 'run-1' }, ...ends)
    // Bob's own run ends later than hers would have come.
    await button('Write a reply').click()
    await expect.poll(() => host.started).toHaveLength(2)
    host.emitRun({ requestId: 'run-2' }, { type: 'text', delta: 'Dear Bob' }, { type: 'result', envelope: null })
    await expect.element(reply()).toHaveValue('Dear Bob')
    expect(document.body.textContent).not.toContain('Dear Ann')

    await goTo('Ann')
    await expect.element(reply()).toHaveValue('Dear Ann')
    expect(document.body.textContent).not.toContain('Dear Bob')
  },
)

test('only the customer whose reply was sent has it called so', async () => {
  const host = await openAnn()
  host.channel.surface.runAction = async () => ({ ok: true, data: null })
  await button('Send').click()
  await expect.element(page.getByText('Sent.')).toBeVisible()
  await goTo('Bob')
  expect(document.body.textContent).not.toContain('Sent.')
})

test('what is written for one customer does not stand with the next, while a list beside them stays as it is', async () => {
  await openAnn()
  await named('textbox', 'Search').fill('Galway')
  await goTo('Bob')
  await expect.element(named('textbox', 'Search')).toHaveValue('Galway')
  await named('textbox', 'Search').fill('')
  await reply().fill('Your €1,234.50 are on their way.')
  await named('textbox', 'Note').fill('Rings back after lunch')
  await goTo('Ann')
  await expect.element(reply()).toHaveValue('')
  await expect.element(named('textbox', 'Note')).toHaveValue('')
  await goTo('Bob')
  await expect.element(named('textbox', 'Note')).toHaveValue('Rings back after lunch')
})
