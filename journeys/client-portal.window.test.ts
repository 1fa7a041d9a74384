import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { appLink, eventually, prepareJourneys } from './testing'

const { cleo } = DEMO_PEOPLE
const { newComputer, platform } = await prepareJourneys()

test('a client: her portal by its link, what she owes, a search, paying on the web site, and nothing left after the sign-out', async () => {
  const computer = await newComputer()
  const { browser, home } = computer
  computer.start()
  await computer.signIn(cleo)
  await home.shows('Checklist')
  await computer.followLink(appLink('harbor-portal', 'built'))
  const portal = computer.window('Harbor Portal')
  const owed = () => portal.texts('[data-portal-owed-row]')
  await eventually(owed).toEqual([
    'Summer berth $1,280.00 due Pay $1,280.00 on the website',
    'Storm jib ¥64,000 due Pay ¥64,000 on the website',
    'Engine service $415.25 due Pay again $415.25 on the website',
    'Repainting No amount set',
  ])
  // Ada and Tomas are clients there too. Cleo sees nothing of theirs.
  expect(await portal.words()).not.toMatch(/Ada|Tomas|Mainsail|Crane hire/)

  // The installer brings no charts: they come from the release site.
  await portal.shows('Waits for the weather 1')

  const search = 'Search Your boat with us'
  await portal.fill(search, 'rigging')
  await portal.keys('Return')
  await portal.shows('1 match for “rigging”.')
  await portal.press('Show everything')
  await portal.hasKeyboardOn(search)

  // The way to her bills comes first, and leads to them. Back leads to where she was.
  const [wayToBills = ''] = await portal.texts('main a[href="/portal/billing"]')
  expect(wayToBills).toMatch(/^Bills .* 4$/)
  const heading = () => portal.texts('main h1')
  const [portalHeading = ''] = await heading()
  await portal.press('What you owe us, and paying it.')
  await eventually(heading).toEqual(['Bills'])
  await eventually(owed).toHaveLength(4)
  // Her other portal takes no payments, and so has no place here.
  expect(await portal.words()).not.toContain('takes no payments')
  await portal.keys('alt+Left')
  await eventually(heading).toEqual([portalHeading])
  await portal.hasKeyboardOn(wayToBills)

  // From there the keyboard goes on to help and the forms.
  await portal.keys('Tab', 'Tab', 'Tab')
  await portal.hasKeyboardOn('Ask for a repair on the website')
  await portal.keys('Return')
  await browser.signIn('Sign in', cleo)
  await computer.desktop.window('Ask for a repair – Browser')
  await portal.press('Pay $1,280.00')
  const payment = await computer.desktop.window('Summer berth – Browser')
  await computer.desktop.activate(payment)

  // Whoever comes back from paying is not asked for it once more.
  await platform.control.sql(`update store.records set data = data || '{"status": "Paid"}' where data->>'name' = $1`, [
    'Summer berth',
  ])
  await portal.comeForward()
  await eventually(owed).toHaveLength(3)

  // What she has read is stored for the day without a network, and is deleted when she signs out.
  const onDisk = () => computer.filesNaming('Summer berth')
  await eventually(onDisk).not.toEqual([])
  await computer.confirm('Sign out of My Orvek?', () => portal.chooseInFileMenu('Sign Out…'))
  await eventually(onDisk).toEqual([])
  await computer.quit(portal)
  expect(computer.recorded()).toEqual([])
})
