/*
 * Takes two people through their first use of the application. Ada gets her password wrong once,
 * signs in, opens an app and comes back to it through the system's menu. Dora makes an account
 * with a mailed code, signs out, and resets her password with a second code. Each has her own
 * computer, and the tests steer their shared platform through its control, for faults and for
 * mail.
 */
import { readFileSync } from 'node:fs'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { pictures } from '@quendal/window-layer/pictures'
import { expect, test } from 'vitest'
import { appLink, eventually, found, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

test('first day: welcome, password, home, an app, and its entry in the system’s menu', async () => {
  const computer = await newComputer()
  const { home, desktop } = computer
  computer.start()
  await home.hasKeyboardOn('Email')
  await computer.signIn({ ...ada, password: 'not hers' })
  await eventually(() => home.texts('[role=alert]')).toEqual(['Wrong email or password.'])

  // The home waits for no picture: letters stand in for Harbor's logo until that comes.
  const harborMark = (attribute: string) => home.attributes(attribute, '[data-company^=Harbor] [data-mark-size=md]')
  // The fault has to be there before the sign-in, because the home asks for logos as soon as it
  // lists the companies.
  await platform.control.addFault({ path: '/icons', times: 'always', answer: { kind: 'hang' } })
  await computer.signIn(ada)
  await eventually(() => home.texts('h2')).toEqual(['Harbor & Pine', 'Northwind Traders'])
  await eventually(() => harborMark('data-letters')).toEqual(['HP'])
  // Clearing the fault helps later requests, while those already hanging need the release. The
  // logo must then replace the letters without a reload.
  await platform.control.clearFaults()
  await platform.control.release()
  await eventually(() => harborMark('data-mark-logo')).toEqual(['url'])

  const orders = await computer.openApp('Order Desk', ada)
  await eventually(() => orders.texts('#current')).toEqual(['Order Desk'])
  await orders.press('About')
  await orders.shows('A window of My Orvek')

  const entry = await found('its entry', async () => computer.entries()[0])
  expect(entry.name).toBe('Order Desk')
  // Decoding shows that the entry's icon file holds a real picture, not merely that a path was
  // written.
  expect(pictures.decode(readFileSync(entry.icon))).not.toBeNull()

  // The entry brings up the window that is open, on the page where she left it.
  const { id } = await desktop.window('Order Desk')
  // With the home in front, the title checked below can change only if the entry brings the app's
  // window forward.
  await home.comeForward()
  await computer.runEntry('Order Desk')
  await eventually(() => computer.titleInFront()).toBe('Order Desk')
  await eventually(() => computer.titles()).toEqual([HOME, 'Order Desk'])
  // The same id proves that the old window came up and was not replaced by a new one with the same
  // title.
  expect((await desktop.window('Order Desk')).id).toBe(id)
  await orders.shows('A window of My Orvek')

  await orders.close()
  await computer.runEntry('Order Desk')
  await orders.showsAppTo(ada)
  await computer.quit(orders)
  expect(computer.recorded()).toEqual([])
})

test('a newcomer makes an account with a mailed code, and later resets the password with another', async () => {
  const email = 'dora@mail.example'
  // Counts from the end of the list, where the oldest mail is. While only one mail has come,
  // at(-2) is undefined, so found goes on waiting and never hands out the first code as the
  // second.
  const mailedCode = (count: number) =>
    found('the mail', async () => (await platform.control.mails(email)).at(-count)?.code)
  const computer = await newComputer()
  const { home } = computer
  computer.start()
  await home.press('Create Account')
  // The form must have changed to making an account before signIn fills it in.
  await eventually(() => home.attributes('autocomplete', '#password')).toEqual(['new-password'])
  await computer.signIn({ email, password: 'a first password' })
  await home.fill('Code', await mailedCode(1))
  await home.press('Verify')

  await home.press(email)
  await computer.confirm('Sign out of My Orvek?', () => home.press('Sign Out'))
  await home.shows('You signed out.')
  await home.press('Forgot Password')
  await home.shows('Send Code')
  await home.fill('Email', email)
  await home.press('Send Code')
  await home.fill('Code', await mailedCode(2))
  // The refused password must not use up the mailed code: the second try changes only the
  // password.
  await home.fill('New Password', 'short')
  await home.press('Reset')
  await home.shows('Password too weak.')

  // She looks for a better one elsewhere, and finds the form as she left it.
  await computer.followLink(appLink('northwind-home'))
  await computer.window('App').shows(/sign in/i)
  await computer.window('App').close()
  await home.fill('New Password', 'a second password')
  await home.press('Reset')
  // The reset itself signs her in, with no further step.
  await eventually(() => home.texts('[data-account]')).toEqual([email])
  expect(computer.recorded()).toEqual([])
})
