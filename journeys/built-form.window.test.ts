import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { test } from 'vitest'
import { newKeys } from '../tools/releasing/keys'
import { eventually, FIRST_PAGES, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, feedFolder, publishPages, newComputer } = await prepareJourneys()

test('built form: records, a signed bundle, two forged ones, the last read offline, and its removal', async () => {
  const projects = await platform.control.sql<{ name: string }>(
    'select name from projects.projects where organization_id = $1 and deleted_at is null order by name limit 4',
    [DEMO_ORGANIZATIONS.northwind.id],
  )
  const computer = await newComputer({ COMPANY_APP_PAGES_RECHECK_MS: '0' })
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const orders = await computer.openApp('Order Desk', ada)
  const showsProjects = () =>
    eventually(() => orders.attributes('data-built-project')).toEqual(projects.map(({ name }) => name))
  const drawnFrom = () => orders.attributes('data-pages-version')
  /** Every focus of the window asks the feed, unless an earlier ask is still under way. */
  const afterFocus = <Seen>(look: () => Seen) =>
    eventually(async () => {
      await home.comeForward()
      await orders.comeForward()
      return look()
    })

  await orders.chooseInFileMenu('Open Compiled Version')
  await showsProjects()
  await orders.press('Show Left-Out Part')
  await orders.shows('The left-out part has arrived.')
  await eventually(drawnFrom).toEqual([FIRST_PAGES.version])

  // A page in use is only offered the newer bundle; an untouched one takes it.
  await publishPages({ version: 'second', sequence: 2 })
  await afterFocus(() => orders.words()).toContain('This app was updated.')
  await eventually(drawnFrom).toEqual([FIRST_PAGES.version])
  await orders.press('Reload')
  await eventually(drawnFrom).toEqual(['second'])
  await showsProjects()
  await publishPages({ version: 'third', sequence: 3 })
  await afterFocus(drawnFrom).toEqual(['third'])
  await showsProjects()

  await publishPages({ version: 'by-a-stranger', sequence: 4 }, newKeys())
  await afterFocus(() => computer.output).toContain("the manifest's signature does not match")
  await platform.goOffline()
  const { bundle } = await publishPages({ version: 'changed-on-the-way', sequence: 5 })
  const bytes = readFileSync(join(feedFolder, bundle))
  bytes.writeUInt8(bytes.readUInt8(100) ^ 1, 100)
  writeFileSync(join(feedFolder, bundle), bytes)
  await platform.goOnline()
  await afterFocus(() => computer.output).toMatch(/changed-on-the-way is not the signed one \(.*[0-9a-f]{12}/)
  await eventually(drawnFrom).toEqual(['third'])

  await computer.quit(orders)
  await platform.goOffline()
  computer.start()
  await showsProjects()
  await orders.shows('Offline. Showing what this app last had')
  await eventually(drawnFrom).toEqual(['third'])
  await platform.goOnline()
  await orders.press('Read Again')
  await eventually(() => orders.texts('[data-built-offline]')).toEqual([])

  await computer.confirm('Remove Order Desk?', () => orders.chooseInFileMenu('Remove App…'))
  await eventually(() => computer.titles()).toEqual([HOME])
  await eventually(() => computer.filesNaming('order-desk')).toEqual(['data/errors.json'])
})
