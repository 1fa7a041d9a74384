import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

test('browser sign-in: through the browser and back, for a built app and for the account', async () => {
  const computer = await newComputer()
  const { home } = computer
  computer.start()

  await home.press('Continue with Google')
  await home.shows('Waiting for browser')
  await computer.browser.on('Continue with Google', 'Tab', 'Return')
  await eventually(() => home.texts('[data-account]')).toEqual([ada.email])
  await eventually(() => computer.titleInFront()).toBe(HOME)
  await computer.browser.closeAndForget()

  // A built app takes the account's person without a press. Once the platform has ended her session there, it waits to be asked.
  const portal = await computer.openApp('Harbor Portal', ada)
  const showsHerPortal = () => eventually(() => portal.texts('[data-portal-in-home] h2')).toContain(ada.name)
  await portal.chooseInFileMenu('Open Compiled Version')
  await showsHerPortal()
  const refused = { kind: 'status', status: 401, body: 'session_ended' } as const
  for (const path of ['/rest/v1', '/auth/v1/user']) await platform.control.addFault({ path, answer: refused })
  await portal.keys('ctrl+r')
  await portal.shows('Sign in to open this app.')
  await platform.control.clearFaults()

  await portal.press('Sign In')
  await portal.shows('Waiting for browser')
  await computer.browser.on('Allow My Orvek?', 'Tab', 'Tab', 'Tab', 'Return')
  await eventually(() => portal.texts('[data-built-sign-in-problem]')).toHaveLength(1)
  await computer.browser.closeAndForget()

  // Who closes the browser's tab can press again, and comes to the same sign-in.
  await portal.press('Try Again')
  await computer.browser.on('Allow My Orvek?', 'Tab')
  await computer.browser.closeAndForget()
  await portal.press('Sign In')
  await computer.browser.signIn('Allow My Orvek?', ada)
  await showsHerPortal()
  await eventually(() => computer.titleInFront()).toBe('Harbor Portal')

  // Whoever signs out on its page leaves nothing open to the next person, here or at the next start.
  await computer.confirm('Sign out of My Orvek?', () => portal.press('Sign out'))
  await portal.shows('Sign in to open this app.')
  await home.shows('You signed out')
  await computer.quit(portal)
  computer.start()
  await portal.shows('Sign in to open this app.')
  await home.shows('You signed out')
  expect(computer.recorded()).toEqual([])
})
