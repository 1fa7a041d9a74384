import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { createRecordsClient } from '@quendal/records'
import { colorAt } from '@quendal/testing/desktop'
import { expect, test } from 'vitest'
import { appLink, eventually, HOME, prepareJourneys } from './testing'

const { ada, ben } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

const orderNamed = async (name: string) => {
  const [row] = await platform.control.sql<{ id: string; data: Readonly<Record<string, unknown>> }>(
    `select id, data from store.records where table_id = $1 and data ->> 'name' = $2`,
    [DEMO_TABLES.orders.id, name],
  )
  return row
}

/** Changes an order as Ben, from another computer. */
async function benChanges(order: string, patch: Readonly<Record<string, unknown>>): Promise<void> {
  const { client } = await personDb(platform, ben)
  const records = createRecordsClient({ dataSource: client, organizationId: DEMO_ORGANIZATIONS.northwind.id })
  const row = await orderNamed(order)
  const written = await records.recordUpdate({ record_id: row?.id ?? '', patch })
  if (!written.ok) throw written.error
}

test('applets: a day at the order desk, notes on the way and questions to the handbook, also without a network', async () => {
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)

  const desk = await computer.openApp('Order Desk', ada)
  await desk.chooseInFileMenu('Open Compiled Version')
  await desk.shows(/New order.*Order 12500/)
  await benChanges('Order 12500', { name: 'Order for the fair' })
  await desk.shows('Order for the fair')

  await desk.press('New order')
  await desk.press('Customer')
  await eventually(() => desk.texts('[role=option]')).toContain('Fjord Foods')
  await computer.desktop.type('Fjord')
  await eventually(() => desk.texts('[role=option]')).toEqual(['Fjord Foods'])
  await desk.keys('Return')
  // Half an order outlasts a look at the list.
  await desk.press('Orders')
  await desk.press('New order')
  await desk.shows('Fjord Foods')
  const cut = { kind: 'cut', when: 'before' } as const
  await platform.control.addFault({ path: '/rest/v1/rpc/record_write', answer: cut, times: 'always' })
  await desk.press('Add order')
  const mayBeSaved = 'No answer came back, so this may have been saved. Look before you try again.'
  await eventually(() => desk.texts('form p')).toEqual([mayBeSaved])
  await platform.control.clearFaults()
  await desk.press('Add order')
  await desk.press('Write a note')
  await desk.shows('This runs an AI step.')
  // The page hears nothing of the answer: while that is being saved, it would ask before it is left.
  const silence = { kind: 'stream', fault: 'silence', after: 3 } as const
  await platform.control.addFault({ path: '/ai/mandates/orders.note', answer: silence })
  await desk.press('Write a note')
  await desk.shows('Write a note is running')
  // The run goes on without the page, and its answer finds the order all the same.
  await desk.keys('ctrl+r')
  await eventually(() => desk.texts('main textarea')).toEqual([expect.stringMatching(/^Order 12501: /)])
  await desk.press('Archive order')
  await desk.press('Archived 1')
  await desk.press('Restore Order 12501')
  await desk.shows('Archived 0')

  const notes = await computer.openApp('Field Notes', ada)
  await notes.chooseInFileMenu('Open Compiled Version')
  await eventually(() => notes.attributes('aria-label', 'iframe')).toEqual(['field-notes'])
  // The app is in a frame that our page cannot look into, so only the keyboard gets there.
  await notes.keys('Tab')
  await computer.desktop.type('Birchwood Deli')
  await notes.keys('Tab')
  await computer.desktop.type('12')
  const saving = { path: '/rest/v1/rpc/record_write' }
  await platform.control.addFault({ ...saving, answer: { kind: 'hang' } })
  await notes.keys('Return')
  await eventually(async () => (await platform.control.requests(saving)).at(-1)?.status).toBe(null)
  // The next note is written while this one is on its way.
  await computer.desktop.type('Quayside Shop')
  await notes.keys('Tab')
  await computer.desktop.type('7')
  await platform.control.release()
  await notes.shows('Boxes sold by place')
  await notes.keys('Return')
  await notes.shows('Quayside Shop')
  await notes.close()

  const handbook = await computer.openApp('Handbook', ada)
  await handbook.chooseInFileMenu('Open Compiled Version')
  await handbook.shows('Ask how we do things here.')
  // The field comes last, and moves what stands above it.
  await eventually(() => handbook.attributes('placeholder', 'textarea')).toContain('Ask the handbook')
  await handbook.press('Report on the autumn fair')
  await handbook.shows('the queue reached the car park')
  await handbook.press('New conversation')
  await handbook.press('When do we deliver to a city?')
  await handbook.fill('Which city?', 'Lyon')
  await handbook.press('Answer')
  await handbook.shows('We deliver to Lyon on Tuesdays')
  await handbook.close()
  await computer.followLink(appLink('handbook', 'built'))
  await handbook.shows(/When do we deliver to a city\?.*Before I begin.*We deliver to Lyon on Tuesdays/s)
  await handbook.close()

  const payroll = computer.window('Payroll')
  await computer.followLink(appLink('payroll', 'built'))
  await payroll.shows('This Applet is not available to you.')
  await payroll.close()

  await desk.press('Active 2,501')
  await desk.shows('Order for the fair')
  await computer.quit(desk)
  await platform.goOffline()
  computer.start()
  await desk.shows('Offline. Showing what this app last had')
  await desk.shows('Order for the fair')
  await platform.goOnline()
  await eventually(() => desk.texts('[data-built-offline]')).toEqual([])
})

test('orders are worked on as a list: in their cells, as a block, by customer, and by two people at once', async () => {
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)
  const desk = await computer.openApp('Order Desk', ada)
  await desk.chooseInFileMenu('Open Compiled Version')
  // The quick version has that order too, and goes with its window.
  await desk.shows(/New order.*Order 12495/)
  const toAmount = ['Right', 'Right', 'Right']
  async function selectTitle(order: string) {
    await desk.press(order)
    // On a busy computer the engine hands on keys while a press still waits for its turn.
    await eventually(() => desk.texts('[data-orvek-cell-selected]')).toEqual([expect.stringContaining(order)])
  }

  // Whoever reloads in the midst of a cell keeps what they have typed there, and nobody asks.
  await selectTitle('Order 12490')
  await desk.keys(...toAmount)
  await computer.desktop.type('64.5')
  await desk.keys('ctrl+r')
  await eventually(() => orderNamed('Order 12490')).toMatchObject({ data: { amount: 64.5 } })
  await eventually(() => desk.texts('[data-orvek-cell-selected]')).toEqual([])
  await desk.shows(/New order.*Order 12495/)

  await selectTitle('Order 12495')
  await desk.keys(...toAmount)
  await computer.desktop.type('812.5')
  await benChanges('Order 12495', { note: 'Goes by boat' })
  await desk.keys('Return')
  await eventually(() => orderNamed('Order 12495')).toMatchObject({ data: { amount: 812.5, note: 'Goes by boat' } })

  const amounts = async () => (await desk.texts('tbody [data-orvek-cell-col=amount]')).slice(0, 30)
  const before = await amounts()
  await selectTitle('Order 12485')
  await desk.keys(...toAmount, ...Array<string>(9).fill('shift+Down'), 'ctrl+c')
  await desk.shows('Copied')
  await selectTitle('Order 12495')
  await desk.keys(...toAmount, 'ctrl+v')
  await desk.shows('Pasted 10 cells.')
  const { data: copied } = (await orderNamed('Order 12485')) ?? {}
  await eventually(() => orderNamed('Order 12495')).toMatchObject({ data: { amount: copied?.amount } })
  await desk.keys('ctrl+z')
  await eventually(amounts).toEqual(before)
  await eventually(() => orderNamed('Order 12495')).toMatchObject({ data: { amount: 812.5 } })

  await desk.press('Group by')
  await desk.press('Customer')
  await desk.shows(/Alder & Finch \d+ rows Sum €/)
  await desk.press('New table tab')
  await eventually(() => desk.texts('input:focus')).toHaveLength(1)
  await computer.desktop.type('By customer')
  await desk.keys('Return')
  await desk.shows('By customer')

  await computer.quit(desk)
  computer.start()
  // Both windows open again, and the one that comes last would lie over the other.
  await eventually(() => computer.titles()).toEqual([HOME, 'Order Desk'])
  await desk.shows('By customer')
  await desk.press('By customer')
  await desk.shows(/Alder & Finch \d+ rows Sum €/)

  await desk.press('Figures')
  await desk.shows('Orders by status')
  await desk.press('Alder & Finch')
  await desk.press('Shipped')
  await desk.shows('See records')
})

/** An app that keeps nothing of what is written in it. */
const BOAT_DESK = `import { Link, useRows } from '@quendal/applets/react'
import { useState } from 'react'
export default function BoatDesk() {
  const { create, status } = useRows('orders', { pageSize: 1 })
  const [note, setNote] = useState('')
  return (
    <main>
      <input aria-label="Note" value={note} onChange={(event) => setNote(event.target.value)} />
      <button type="button" onClick={() => create({ name: 'By boat', note })}>Add</button>
      <p>Orders: {status}</p>
      <Link to="/apps/berths">Berths</Link>
    </main>
  )
}`

test("whoever doesn't leave for another organization's app while a row is saved still has their own, as it was", async () => {
  await platform.control.sql(
    `insert into app.definition (name, slug, organization_id, files, entry, sources, status)
    values ('Berths', 'berths', $1, $2, 'app.tsx', '[]', 'published')`,
    [DEMO_ORGANIZATIONS.harbor.id, JSON.stringify({ 'app.tsx': 'export default () => <h1>All berths</h1>' })],
  )
  await platform.control.sql(
    `update app.definition set (entry, files, sources) =
      (select 'app.tsx', $1::jsonb, sources from app.definition where slug = 'order-desk') where slug = 'field-notes'`,
    [JSON.stringify({ 'app.tsx': BOAT_DESK })],
  )
  await platform.control.changeApp('field-notes', { chat: true })
  const computer = await newComputer()
  const { desktop } = computer
  computer.start()
  await computer.signIn(ada)
  const desk = await computer.openApp('Field Notes', ada)
  await desk.chooseInFileMenu('Open Compiled Version')
  await desk.shows('Orders: ready')
  await desk.fill('Note', 'Fragile')
  await platform.control.addFault({ path: '/rest/v1/rpc/record_write', answer: { kind: 'hang' } })
  await desk.press('Add')
  await desk.shows('Orders: saving')

  // The engine's own question, which darkens the page.
  const window = await desk.comeForward()
  const emptyPlace = async () => colorAt(await desktop.screenshot(window), 300, 600)
  const before = await emptyPlace()
  await desk.press('Berths')
  await eventually(emptyPlace).not.toBe(before)
  await desktop.press('Escape')
  await desk.shows('Orders: saving')
  expect(await desk.texts('input')).toEqual(['Fragile'])

  await platform.control.release()
  await desk.shows('Orders: ready')
  await desk.keys('ctrl+j')
  await eventually(() => desk.texts('textarea:focus')).toEqual([''])
  await desktop.type('Who pays')
  await desk.press('Berths')
  await desk.shows('All berths')
  // The chat stays, with what is written there.
  expect(await desk.texts('textarea')).toEqual(['Who pays'])
})
