import { DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { appLink, type Computer, eventually, HOME, prepareJourneys } from './testing'

const { ada, ben, cleo } = DEMO_PEOPLE
const { newComputer } = await prepareJourneys()

/** The apps as their links name them, each with how to see that it is there for that person. */
const APPS = {
  'compiled Order Desk': {
    link: appLink('order-desk', 'built'),
    isThere: (computer: Computer) => computer.window('Order Desk').shows('Order 12500'),
  },
  'quick Field Notes': {
    link: appLink('field-notes', 'quick'),
    isThere: (computer: Computer, person: DemoPerson) => computer.window('Field Notes').showsAppTo(person),
  },
  'quick Order Desk': {
    link: appLink('order-desk', 'quick'),
    isThere: (computer: Computer, person: DemoPerson) => computer.window('Order Desk').showsAppTo(person),
  },
  'compiled portal': {
    link: appLink('harbor-portal', 'built'),
    isThere: (computer: Computer, { name }: DemoPerson) =>
      eventually(() => computer.window('Harbor Portal').texts('[data-portal-in-home] h2')).toContain(name),
  },
} as const

type AppName = keyof typeof APPS
type Where = 'at the home' | 'in its window' | 'in the browser'

interface Order {
  /** Has signed in on this computer, opened an app and signed out again. */
  readonly after?: DemoPerson
  readonly first: 'the links' | 'the sign-in'
  readonly apps: readonly AppName[]
  readonly person: DemoPerson
  readonly signsIn: Where
}

/** An app that was never read has no name yet. */
const UNNAMED = 'App'

async function signIn(computer: Computer, { person, signsIn, apps }: Order): Promise<void> {
  const window = computer.window(apps.includes('compiled portal') ? 'Harbor Portal' : UNNAMED)
  if (signsIn === 'in its window') return computer.signIn(person, window)
  if (signsIn === 'in the browser') {
    await window.press('Sign In')
    return computer.browser.signIn('Sign in to My Orvek', person)
  }
  if (!(await computer.titles()).includes(HOME)) await window.keys('ctrl+shift+h')
  await computer.signIn(person)
}

test.each<Order>([
  { first: 'the links', apps: ['compiled Order Desk'], person: ada, signsIn: 'in the browser' },
  { first: 'the links', apps: ['quick Order Desk'], person: ada, signsIn: 'in its window' },
  { first: 'the links', apps: ['compiled portal'], person: cleo, signsIn: 'in the browser' },
  {
    first: 'the links',
    apps: ['compiled Order Desk', 'quick Field Notes', 'compiled portal'],
    person: ada,
    signsIn: 'at the home',
  },
  { first: 'the sign-in', apps: ['compiled Order Desk', 'quick Field Notes'], person: ada, signsIn: 'at the home' },
  { after: ada, first: 'the links', apps: ['compiled Order Desk'], person: ada, signsIn: 'at the home' },
  { after: ada, first: 'the links', apps: ['quick Order Desk'], person: ben, signsIn: 'at the home' },
  { after: ada, first: 'the links', apps: ['compiled Order Desk'], person: ben, signsIn: 'in the browser' },
  { after: ada, first: 'the links', apps: ['compiled portal'], person: cleo, signsIn: 'at the home' },
])('$first first: $person.name signs in $signsIn, after $after.name, and gets $apps', async (order) => {
  const { after, first, apps, person } = order
  const computer = await newComputer()
  const { home } = computer
  const links = apps.map((app) => APPS[app].link)
  if (after) {
    computer.start()
    await computer.signIn(after)
    await computer.openApp('Handbook', after)
    await home.press(after.email)
    await computer.confirm('Sign out of My Orvek?', () => home.press('Sign Out'))
    await home.shows('You signed out')
    for (const link of links) await computer.followLink(link)
  } else computer.start(...(first === 'the links' ? links : []))

  await signIn(computer, order)
  if (first === 'the sign-in') {
    await home.shows(person.email)
    for (const link of links) await computer.followLink(link)
  }
  for (const app of apps) await APPS[app].isThere(computer, person)

  // One sign-in is enough for everything.
  if (!(await computer.titles()).includes(HOME))
    await computer.window(await computer.titleInFront()).keys('ctrl+shift+h')
  await eventually(() => home.texts('[data-account]')).toEqual([person.email])
  expect(computer.recorded()).toEqual([])
})
