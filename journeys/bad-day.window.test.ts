/*
 * Puts a running application through failures while a signed-in person has work open: killed
 * processes, a platform that goes away, failing writes, a damaged list of apps and frozen network
 * processes. Each test takes its own computer, starts it and signs Ada in before it breaks
 * anything, then compares what the windows show with what is on disk. The platform is shared by
 * the tests, so the first one has to start it again after killing it.
 */
import { globSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { killPlatform, newComputer, platform } = await prepareJourneys({ lasting: true })
const NOTE = 'Half a thought'

test('bad day: the window process, the page processes and the platform are killed in turn', async () => {
  const computer = await newComputer()
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const notes = await computer.openApp('Field Notes', ada)
  const hasHerNote = () => eventually(() => notes.texts('textarea')).toEqual([NOTE])
  await notes.fill('Note', NOTE)
  // The kill must wait until the note has reached a file. Otherwise the checks further down would
  // look for a note that was never stored.
  await eventually(() => computer.filesNaming(NOTE)).not.toEqual([])

  computer.copy.kill(/^gjs .*host\.js/)
  // The list is compared whole, so one killed process must leave exactly one record.
  await eventually(() => computer.recorded()).toEqual(['process-gone'])
  await hasHerNote()
  await home.shows(ada.email)
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME])
  await eventually(() => computer.titleInFront()).toBe('Field Notes')

  const orders = await computer.openApp('Order Desk', ada)
  await orders.chooseInFileMenu('Open Compiled Version')
  await orders.shows(/New order.*Order 12500/)
  await orders.press('New order')
  await orders.press('Customer')
  await computer.desktop.type('Fjord')
  await eventually(() => orders.texts('[role=option]')).toEqual(['Fjord Foods'])
  await orders.keys('Return')
  await orders.fill('Note', NOTE)
  const unanswered = { kind: 'hang', when: 'after' } as const
  // The order gets written, but its answer never reaches the page. The page is then killed while
  // its form cannot know whether the order was saved.
  await platform.control.addFault({ path: '/rest/v1/rpc/record_write', answer: unanswered })
  await orders.press('Add order')
  await eventually(() =>
    platform.control.sql(`select from store.records where data->>'note' = $1`, [NOTE]),
  ).toHaveLength(1)

  // The app's page says so and waits for a press. The home and the strip have nothing to lose, and just come back, as does
  // a page of our own with what its app keeps.
  computer.copy.kill(/^\S*WebKitWebProcess/)
  // The form must come back with the text that was in it, although nobody pressed anything.
  await eventually(() => orders.texts('textarea')).toContain(NOTE)
  await orders.close()
  await notes.shows('Page stopped')
  await notes.press('Reload')
  await hasHerNote()
  await eventually(() => notes.texts('#current')).toEqual(['Field Notes'])
  await home.shows(ada.email)

  // The returned function is the only way back to a running platform here. Visits has not been
  // opened before in this test, so it shows the offline message first, and its rows must then
  // arrive without another press.
  const startPlatformAgain = await killPlatform()
  await notes.press('Visits')
  await notes.shows('You’re offline')
  await startPlatformAgain()
  await notes.shows('Birchwood Deli')
  await notes.showsAppTo(ada)
  await notes.press('Today')
  await hasHerNote()
  await computer.quit(notes)
})

test('bad day: a full disk costs only the save, and a damaged list of apps only that list', async () => {
  const computer = await newComputer()
  const { home, desktop } = computer
  const appsFile = join(computer.dataFolder, 'apps.json')
  const savedApps = () => JSON.parse(readFileSync(appsFile, 'utf8')).apps.map(({ key }: { key: string }) => key)
  // With no room for a single byte, every write of the process fails as on a full disk. Mounting one needs rights.
  const limitFiles = (size: string) => desktop.run('prlimit', '--pid', computer.copy.id, `--fsize=${size}:`)
  computer.start()
  await computer.signIn(ada)
  await computer.openApp('Field Notes', ada)

  // The limit comes after the first app is in the file, so there is a saved list to lose. The
  // colon after the size changes only the soft limit, which is why it can be raised again later.
  await limitFiles('0')
  const orders = await computer.openApp('Order Desk', ada)
  await eventually(() => computer.appsInMenu()).toEqual(['Field Notes', 'Order Desk'])
  // The menu already has both apps, so the save has had its chance. The failed write must leave
  // the earlier list whole, not cut short or emptied.
  expect(savedApps()).toEqual(['app-field-notes'])
  await orders.chooseInFileMenu('Open Compiled Version')
  await orders.shows(/New order.*Order 12500/)
  await limitFiles('unlimited')
  await computer.openApp('Handbook', ada)
  // A save writes the whole list, so the one for Handbook also brings in Order Desk, whose own
  // save failed.
  await eventually(savedApps).toEqual(['app-field-notes', 'app-order-desk', 'app-handbook'])
  await computer.quit(orders)

  const damaged = readFileSync(appsFile, 'utf8').slice(0, 200)
  writeFileSync(appsFile, damaged)
  computer.start()
  await home.shows(ada.email)
  await eventually(() => computer.titles()).toEqual([HOME])
  expect(computer.recorded()).toContain('installed-apps-unreadable')
  // The pattern asks for at least one more character after the file's name, so it passes over
  // apps.json itself. Exactly one copy with the damaged text must be kept beside it.
  expect(globSync(`${appsFile}?*`).map((file) => readFileSync(file, 'utf8'))).toEqual([damaged])
  await computer.openApp('Order Desk', ada)
  await eventually(savedApps).toEqual(['app-order-desk'])
})

test('bad day: the engine’s network processes freeze, and the application quits all the same', async () => {
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)
  const notes = await computer.openApp('Field Notes', ada)
  // A frozen process stays alive but answers nothing, so quitting must not wait for its reply.
  computer.copy.freeze(/^\S*WebKitNetworkProcess/)
  await computer.quit(notes)
})
