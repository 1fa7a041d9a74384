import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

const ERROR_CODE = /\(-1\d\d\)/

test('no network: nothing is lost, nobody is signed out, and all comes back by itself', async () => {
  const computer = await newComputer()
  const { home } = computer
  computer.start()
  await computer.signIn(ada)
  const notes = await computer.openApp('Field Notes', ada)
  await notes.fill('Note', 'Written before the tunnel')

  // While the app is open: she follows a link, and arrives there without another press.
  await platform.goOffline()
  await notes.press('Visits')
  await notes.shows('You’re offline')
  // The engine may lose a page's process with the network. The screen is then drawn anew, with its details closed.
  await eventually(async () => {
    if (!ERROR_CODE.test(await notes.words())) await notes.press('Details')
    return notes.words()
  }).toMatch(ERROR_CODE)
  await platform.goOnline()
  await notes.shows('Birchwood Deli')

  await platform.goOffline()
  await notes.keys('ctrl+r')
  await notes.shows('You’re offline')
  await computer.quit(notes)

  // While the application starts.
  computer.start()
  await notes.shows('You’re offline')
  await eventually(() => notes.texts('#current')).toEqual(['Field Notes'])
  await eventually(() => computer.titles()).toEqual(['Field Notes (could not check for changes)', HOME])
  await home.shows('Apps couldn’t be checked.')
  await home.shows(ada.email)

  await platform.goOnline()
  await notes.showsAppTo(ada)
  await eventually(() => notes.texts('textarea')).toEqual(['Written before the tunnel'])
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME])
  await eventually(() => home.attributes('data-app-name')).toContain('Order Desk')
  await eventually(() => home.words()).not.toContain('Apps couldn’t be checked.')
})
