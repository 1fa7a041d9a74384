/*
 * Checks that people reach the apps they came for, in whatever order links, sign-outs and sign-ins
 * happen. Each row of the table is one such order, and a single test body plays it on a fresh
 * computer. The apps carry their own proof of having opened for a person, so the body treats quick
 * and compiled ones alike. One sign-in must serve the apps of the row and the home.
 */
import { DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { appLink, type Computer, eventually, HOME, prepareJourneys } from './testing'

const { ada, ben, cleo } = DEMO_PEOPLE
const { newComputer } = await prepareJourneys()

interface App {
  readonly link: string
  readonly title: string
  /** What its window is called to somebody who is signed out, from whom the platform hides most apps. */
  readonly titleBefore: string
  /**
   * Fails unless the window, found by its title after the sign-in, shows what this person should
   * see.
   */
  isThere(computer: Computer, person: DemoPerson): Promise<void>
}

/**
 * The window is looked up only when isThere runs, since no computer exists yet when the table is
 * built.
 */
function quick(id: string, title: string): App {
  const isThere = (computer: Computer, person: DemoPerson) => computer.window(title).showsAppTo(person)
  return { link: appLink(id, 'quick'), title, titleBefore: 'App', isThere }
}
const quickOrders = quick('order-desk', 'Order Desk')
const quickNotes = quick('field-notes', 'Field Notes')
const compiledOrders: App = {
  link: appLink('order-desk', 'built'),
  title: 'Order Desk',
  titleBefore: 'App',
  // Leaves the person out, because Ada and Ben must both find this order.
  isThere: (computer) => computer.window('Order Desk').shows('Order 12500'),
}
/**
 * This window has its title before anybody signs in, so the title proves nothing. The person's
 * name in a heading does.
 */
const compiledPortal: App = {
  link: appLink('harbor-portal', 'built'),
  title: 'Harbor Portal',
  titleBefore: 'Harbor Portal',
  isThere: (computer, { name }) =>
    eventually(() => computer.window('Harbor Portal').texts('[data-portal-in-home] h2')).toContain(name),
}

interface Order {
  /** Was signed in on this computer before, and has signed out. */
  readonly after?: DemoPerson
  readonly first: 'links' | 'sign-in'
  /**
   * The type rules out an empty list, because the test signs in and opens the home through the
   * first app's window.
   */
  readonly apps: readonly [App, ...App[]]
  readonly person: DemoPerson
  readonly signsIn: 'at the home' | 'in the window' | 'in the browser'
}

test.each<[string, Order]>([
  [
    'a first link to a compiled app',
    { first: 'links', apps: [compiledOrders], person: ada, signsIn: 'in the browser' },
  ],
  ['a first link to a quick app', { first: 'links', apps: [quickOrders], person: ada, signsIn: 'in the window' }],
  [
    'a client’s first link to her portal',
    { first: 'links', apps: [compiledPortal], person: cleo, signsIn: 'in the browser' },
  ],
  [
    'three links at once',
    { first: 'links', apps: [compiledOrders, quickNotes, compiledPortal], person: ada, signsIn: 'at the home' },
  ],
  [
    'the home first, then two links',
    { first: 'sign-in', apps: [compiledOrders, quickNotes], person: ada, signsIn: 'at the home' },
  ],
  [
    'a sign-out, a link, and the same person',
    { after: ada, first: 'links', apps: [compiledOrders], person: ada, signsIn: 'at the home' },
  ],
  [
    'a sign-out, a link, and another person',
    { after: ada, first: 'links', apps: [quickOrders], person: ben, signsIn: 'at the home' },
  ],
  [
    'a sign-out, a link to a compiled app, and another person',
    { after: ada, first: 'links', apps: [compiledOrders], person: ben, signsIn: 'in the browser' },
  ],
  [
    'a sign-out, a link, and a client',
    { after: ada, first: 'links', apps: [compiledPortal], person: cleo, signsIn: 'at the home' },
  ],
])('whoever signs in gets the app: %s', async (_, { after, first, apps, person, signsIn }) => {
  const computer = await newComputer()
  const { home, browser } = computer
  const [{ title, titleBefore }] = apps
  const links = apps.map(({ link }) => link)
  const before = computer.window(titleBefore)

  if (after) {
    computer.start()
    await computer.signIn(after)
    await home.press(after.email)
    await computer.confirm('Sign out of My Orvek?', () => home.press('Sign Out'))
    await home.shows('You signed out')
    // Here the links reach an application that is already running. Without an earlier person they
    // are handed to its start instead.
    for (const link of links) await computer.followLink(link)
  } else computer.start(...(first === 'links' ? links : []))
  if (first === 'links') {
    // A window that comes up later would take the keyboard away.
    const titles = [...apps.map((app) => app.titleBefore), ...(after ? [HOME] : [])]
    // Three first links give App, App and Harbor Portal, with no home among them. After a sign-out
    // the home is still open and counts too. The expected titles are sorted because the comparison
    // depends on their order.
    await eventually(() => computer.titles()).toEqual(titles.sort())
    await before.shows(/Sign in|You signed out/i)
  }

  if (signsIn === 'in the browser') {
    await before.press('Sign In')
    // Only one window starts the sign-in, even when several are waiting for it.
    await browser.signIn('Sign in to My Orvek', person)
  } else {
    // An application started by a link has not opened its home yet, so the shortcut in the app's
    // window brings it up. After a sign-out it is already there.
    if (signsIn === 'at the home' && first === 'links' && !after) await before.keys('ctrl+shift+h')
    await computer.signIn(person, signsIn === 'at the home' ? home : before)
  }
  if (first === 'sign-in') {
    // The links must wait until the sign-in is complete, or this row would test the other order.
    await home.shows(person.email)
    for (const link of links) await computer.followLink(link)
  }
  for (const app of apps) await app.isThere(computer, person)

  // One sign-in was enough for everything.
  await computer.window(title).keys('ctrl+shift+h')
  // The list must hold this person alone. When Ben follows Ada, her address may not remain.
  await eventually(() => home.texts('[data-account]')).toEqual([person.email])
  expect(computer.recorded()).toEqual([])
})
