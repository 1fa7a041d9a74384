/*
 * Checks how a person's choice of organization is written to a cookie jar and read back, across
 * the platform's hosts, beside an older copy, outside the apex domain and with a malformed id.
 * Each test takes a fresh jar from the fake window layer, writes through `holdOrganization` or
 * straight into the jar, then reads with `heldOrganization` or looks at the raw cookies.
 */
import { settings } from '@quendal/settings'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test } from 'vitest'
import { cookiePortOf, heldOrganization, holdOrganization } from './organization-choice'

const [ADA, BEN, ONE, TWO] = [crypto.randomUUID(), crypto.randomUUID(), crypto.randomUUID(), crypto.randomUUID()]
const { web, chat, apexDomain } = settings

function emptyJar() {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  return { jar: cookiePortOf(fake.layer.profile()), clock: fake.clock }
}

test('a choice made for the chat holds on the web site, for a year and for that person only', async () => {
  const { jar, clock } = emptyJar()
  expect(await heldOrganization(jar, web, ADA)).toBeNull()
  // The id goes in with capitals and has to come back in lower case, as `randomUUID` made it.
  await holdOrganization(jar, chat, ADA, ONE.toUpperCase(), clock)

  expect(await heldOrganization(jar, web, ADA)).toBe(ONE)
  expect(await heldOrganization(jar, web, BEN)).toBeNull()
  // Milliseconds become whole seconds before the year is added: 365 × 86,400 = 31,536,000.
  const expires = Math.floor(clock.now() / 1000) + 31_536_000
  expect(await jar.get(`${web}/`)).toMatchObject([{ domain: `.${apexDomain}`, secure: true, sameSite: 'lax', expires }])
})

test('an older host-only copy does not hide the new choice', async () => {
  const { jar } = emptyJar()
  await jar.set({ address: `${web}/`, name: 'orvek-active-org', value: `${ADA}:${ONE}` })
  await holdOrganization(jar, web, ADA, TWO)
  expect(await heldOrganization(jar, web, ADA)).toBe(TWO)
})

test('outside the apex the cookie is for its host alone', async () => {
  const { jar } = emptyJar()
  await holdOrganization(jar, 'https://chat.elsewhere.example', ADA, ONE)
  expect(await jar.get('https://chat.elsewhere.example/')).toMatchObject([{ hostOnly: true }])
})

test('an id that is no UUID leaves the jar as it was', async () => {
  const { jar } = emptyJar()
  await jar.set({ address: `${web}/`, name: 'orvek-active-org', value: `${ADA}:${ONE}` })
  // Encoding comes before any access to the jar, so a rejected id cannot cost the earlier choice.
  await expect(holdOrganization(jar, web, ADA, 'acme')).rejects.toThrow('must both be UUIDs')
  expect(await heldOrganization(jar, web, ADA)).toBe(ONE)
})
