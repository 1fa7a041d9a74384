/*
 * Starts pages against an in-memory database and checks which organization each one works in, what
 * the desktop is told and what survives offline. Storage decides what a second start means: with
 * the same `sessionStorage` it is a reload, after `newWindow()` it is another window.
 * `localStorage` lasts for the whole test, so the cached organizations pass from one start to the
 * next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tokenClient } from '../testing/clients'
import { storageInMemory } from '../testing/storage'
import { tokenFor } from '../testing/tokens'
import { type OrganizationBridge, pageOrganizationContext } from '.'
import { ACME, BETA, CORE, fakeOrganizationDatabase } from './testing/database'

const newWindow = () => vi.stubGlobal('sessionStorage', storageInMemory())

async function startPage({
  org = null as string | null,
  bridge = {} as OrganizationBridge,
  offline = false,
  person = 'ada',
} = {}) {
  const { client, store } = tokenClient(tokenFor(person))
  const { database, reads } = fakeOrganizationDatabase()
  // Failing this one read is enough, because the organizations are asked for only after the
  // memberships have come.
  if (offline) database.listMemberships.mockRejectedValue(new TypeError('Load failed'))
  const context = await pageOrganizationContext({ bridge, client, database, org })
  return { context, store, reads, snapshot: await context.load() }
}

beforeEach(() => {
  newWindow()
  vi.stubGlobal('localStorage', storageInMemory())
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// The last column counts reads of the account's choices: none once the address or the desktop has
// decided, one otherwise. Core wins the account cases because the stored choices are null and Core
// was joined first. The upper-case address shows that an id is lowered before it is held.
test.each([
  ['the address', ACME.toUpperCase(), async () => BETA, ACME, 0],
  ['the desktop', null, async () => BETA, BETA, 0],
  ['the desktop, past an unreadable address', 'nonsense', async () => BETA, BETA, 0],
  ['the account', null, async () => null, CORE, 1],
  ['the account, past a failing desktop', null, () => Promise.reject(new Error('no')), CORE, 1],
])('a new page takes its choice from %s, reading nothing twice', async (_, org, heldOrganization, chosen, choices) => {
  const { snapshot, reads } = await startPage({ org, bridge: { heldOrganization } })
  expect({ chosen: snapshot.organizationId, reads: reads() }).toEqual({
    chosen,
    reads: { memberships: 1, organizations: 1, choices },
  })
})

test('a switch is told to the desktop once, and a reload does not undo it', async () => {
  const holdOrganization = vi.fn(() => Promise.reject(new Error('the jar refuses')))
  const { context } = await startPage({ org: ACME, bridge: { holdOrganization } })
  await context.switchTo(BETA)
  await context.setFavourite(CORE, true)
  // The refused call does not make the switch fail, and marking a favourite tells the desktop
  // nothing.
  expect(holdOrganization.mock.calls).toEqual([['ada', BETA]])
  // The address still names Acme, but it is ignored because this window already holds Beta.
  expect((await startPage({ org: ACME })).snapshot.organizationId).toBe(BETA)
})

test('choosing the same organization again is told again, since another window may have switched meanwhile', async () => {
  const holdOrganization = vi.fn(async () => {})
  const { context } = await startPage({ org: ACME, bridge: { holdOrganization } })
  await context.switchTo(BETA)
  await context.switchTo(BETA)
  expect(holdOrganization).toHaveBeenCalledTimes(2)
})

test('offline a page works on from the cache, which is one person’s and ends with the sign-out', async () => {
  const { store } = await startPage({ org: BETA })
  // The window's own storage is emptied, so what the offline page knows has to come from
  // `localStorage`.
  newWindow()
  expect((await startPage({ offline: true })).snapshot).toMatchObject({ status: 'unchecked', organizationId: BETA })
  // The cache entry names Ada, so a read for Bob yields nothing. This has to run before the
  // sign-out, or it would pass for want of an entry.
  expect((await startPage({ offline: true, person: 'bob' })).snapshot.status).toBe('error')
  await store.signOut()
  // The person is Ada again, so the error shows that the entry itself is gone.
  expect((await startPage({ offline: true })).snapshot.status).toBe('error')
})
