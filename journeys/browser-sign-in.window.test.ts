import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { newComputer } = await prepareJourneys()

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

  // A built app takes the account's person without a press. Once she signs out there, it waits to be asked.
  const orders = await computer.openApp('Order Desk', ada)
  const person = () => orders.texts('[data-built-person]')
  await orders.chooseInFileMenu('Open Compiled Version')
  await eventually(person).toEqual([ada.email])
  await orders.press('Sign Out')
  await orders.shows('Sign in to open this app.')

  await orders.press('Sign In')
  await orders.shows('Waiting for browser')
  await computer.browser.on('Allow My Orvek?', 'Tab', 'Tab', 'Tab', 'Return')
  await eventually(() => orders.texts('[data-built-sign-in-problem]')).toHaveLength(1)
  await computer.browser.closeAndForget()

  await orders.press('Try Again')
  await computer.browser.signIn('Allow My Orvek?', ada)
  await eventually(person).toEqual([ada.email])
  await eventually(() => orders.attributes('data-built-project')).toHaveLength(4)
  await eventually(() => computer.titleInFront()).toBe('Order Desk')
  expect(computer.recorded()).toEqual([])
})
