import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { createRecordsClient } from '@quendal/records'
import { expect, test } from 'vitest'
import { appLink, eventually, prepareJourneys } from './testing'

const { ada, ben } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

/** Renames an order as Ben, from another computer. */
async function benRenames(order: string, name: string): Promise<void> {
  const { client } = await personDb(platform, ben)
  const records = createRecordsClient({ dataSource: client, organizationId: DEMO_ORGANIZATIONS.northwind.id })
  const [row] = await platform.control.sql<{ id: string }>(
    `select id from store.records where table_id = $1 and data ->> 'name' = $2`,
    [DEMO_TABLES.orders.id, order],
  )
  const written = await records.recordUpdate({ record_id: row?.id ?? '', patch: { name } })
  if (!written.ok) throw written.error
}

test('applets: a day at the order desk, notes on the way and questions to the handbook, also without a network', async () => {
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)

  const desk = await computer.openApp('Order Desk', ada)
  await desk.chooseInFileMenu('Open Compiled Version')
  await desk.shows(/New order.*Order 12500/)
  await benRenames('Order 12500', 'Order for the fair')
  await desk.shows('Order for the fair')

  await desk.press('New order')
  await desk.press('Customer')
  await eventually(() => desk.texts('[role=option]')).toContain('Fjord Foods')
  await computer.desktop.type('Fjord')
  await eventually(() => desk.texts('[role=option]')).toEqual(['Fjord Foods'])
  await desk.keys('Return')
  const cut = { kind: 'cut', when: 'before' } as const
  await platform.control.addFault({ path: '/rest/v1/rpc/record_write', answer: cut, times: 'always' })
  await desk.press('Add order')
  const mayBeSaved = 'No answer came back, so this may have been saved. Look before you try again.'
  await eventually(() => desk.texts('form p')).toEqual([mayBeSaved])
  await platform.control.clearFaults()
  await desk.press('Add order')
  await desk.press('Write a note')
  await desk.shows('This runs an AI step.')
  await desk.press('Write a note')
  await desk.shows(/Write a note is running|Order 12501: /)
  // The run goes on without the page, and its answer finds the order all the same.
  await desk.keys('ctrl+r')
  await eventually(() => desk.texts('main textarea')).toEqual([expect.stringMatching(/^Order 12501: /)])
  await desk.press('Archive order')
  await desk.press('Archive')
  await desk.press('Archived orders (1)')
  await desk.press('Restore Order 12501')
  await desk.shows('No order has been archived yet.')

  const notes = await computer.openApp('Field Notes', ada)
  await notes.chooseInFileMenu('Open Compiled Version')
  await eventually(() => notes.attributes('aria-label', 'iframe')).toEqual(['field-notes'])
  // The app is in a frame that our page cannot look into, so only the keyboard gets there.
  await notes.keys('Tab', 'Tab')
  await computer.desktop.type('Birchwood Deli')
  await notes.keys('Tab')
  await computer.desktop.type('12')
  await notes.keys('Return')
  await notes.shows('Boxes sold by place')
  await notes.close()

  const handbook = await computer.openApp('Handbook', ada)
  await handbook.chooseInFileMenu('Open Compiled Version')
  await handbook.shows('Ask how we do things here.')
  // The field comes last, and moves what stands above it.
  await eventually(() => handbook.attributes('placeholder', 'textarea')).toContain('Ask the handbook')
  await handbook.press('Report on the autumn fair')
  await handbook.shows('the queue reached the car park')
  await handbook.press('New conversation')
  await handbook.press('Question me first')
  await handbook.fill('Which city?', 'Lyon')
  await handbook.press('Answer')
  await handbook.shows('city: Lyon')
  await handbook.close()
  await computer.followLink(appLink('handbook', 'built'))
  await handbook.shows(/Question me first.*Before I begin.*city: Lyon/s)
  await handbook.close()

  const payroll = computer.window('Payroll')
  await computer.followLink(appLink('payroll', 'built'))
  await payroll.shows('This Applet is not available to you.')
  await payroll.close()

  await desk.press('Orders')
  await desk.shows('Order for the fair')
  await computer.quit(desk)
  await platform.goOffline()
  computer.start()
  await desk.shows('Offline. Showing what this app last had')
  await desk.shows('Order for the fair')
  await platform.goOnline()
  await eventually(() => desk.texts('[data-built-offline]')).toEqual([])
})
