import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { test } from 'vitest'
import { appLink, eventually, HOME, prepareJourneys } from './testing'
import { enterForeignNetwork } from './testing/foreign-network'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

test("a hotel's network, which shows a certificate of its own: every app says that it is offline, and comes back by itself", async () => {
  const computer = await newComputer()
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const notes = await computer.openApp('Field Notes', ada)
  await notes.fill('Note', 'Written on the train')

  let leave = await enterForeignNetwork(platform)
  await notes.press('Visits')
  await notes.shows('You’re offline')
  await computer.quit(notes)

  // The application is started in this network. Later it is asked for an app that it has never opened.
  computer.start()
  await notes.shows('You’re offline')
  await home.shows(ada.email)
  await home.close()
  await computer.followLink(appLink('harbor-portal', 'built'))
  const unknown = computer.window(HOME)
  await unknown.shows('You’re offline')
  await leave()
  await notes.showsAppTo(ada)
  await eventually(() => notes.texts('textarea')).toEqual(['Written on the train'])
  const portal = computer.window('Harbor Portal')
  await eventually(async () => (await portal.texts('[data-portal-owed]')).join()).toContain('Winter storage')

  leave = await enterForeignNetwork(platform)
  await computer.quit(notes)
  await leave()
})
