/*
 * Drives a whole organization context against a fake database, a session whose token can be
 * swapped, and a held choice in memory. Most tests build an unloaded context with `page`, arrange
 * the fake's rows or failures, and then look at the snapshot, the held choice and the number of
 * reads. Methods such as `switchTo` and `ensureOrgId` start the first load themselves, so some
 * tests never call `load`. ACME, BETA and CORE are ada's organizations, and FOREIGN is one she
 * does not belong to. With nothing held or recorded, CORE is the one chosen.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { SessionCustodyUnavailableError } from '../../custody'
import { tokenClient } from '../../testing/clients'
import { tokenFor } from '../../testing/tokens'
import { heldOrganizationInMemory } from '../held'
import { ACME, BETA, CORE, FOREIGN, fakeOrganizationDatabase, member } from '../testing/database'
import {
  createOrganizationContext,
  type OrganizationCache,
  type OrganizationContextOptions,
  workingOrganizationOf,
} from '.'

// The clock stands still unless a test moves it, so the gaps of five and thirty seconds and the
// patience of twelve can be checked to the millisecond.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** Lets everything run that waits for no timer. */
const calm = () => vi.advanceTimersByTimeAsync(0)

/** A context of ada that has not loaded yet. */
async function page(options: Partial<OrganizationContextOptions> = {}) {
  // The session is read once before the context exists, so that signing in is not news to it.
  // `autoLoad` is off to let a test arrange its failures first; options given by the test override
  // these defaults.
  const { client, store, host } = tokenClient(tokenFor('ada'))
  await store.session()
  const fake = fakeOrganizationDatabase()
  const held = heldOrganizationInMemory()
  const context = createOrganizationContext({ client, database: fake.database, held, autoLoad: false, ...options })
  // Swaps the token and has the store read it, which tells the context of the change. The reload
  // that follows is not awaited by anyone, so `calm` gives it time to finish.
  async function become(token: string | null) {
    host.token = token
    await store.session()
    await calm()
  }
  const names = () => context.snapshot().memberships.map(({ name }) => name)
  return { ...fake, context, held, become, names }
}

/**
 * A cache that knows one person and answers null for others. Its `write` rejects, which shows
 * along the way that a load still succeeds when the cache cannot be written.
 */
function cacheOf(userId: string): OrganizationCache {
  const kept = {
    memberships: [member(ACME, 'Acme'), member(BETA, 'Beta')],
    organizationId: ACME,
    favourites: [BETA],
    startupOrganizationId: null,
  }
  return {
    userId: () => userId,
    read: (person) => (person === userId ? kept : null),
    write: () => Promise.reject(new Error('full')),
  }
}

describe('loading', () => {
  test('a new context loads by itself, once, and holds its choice', async () => {
    const { database, reads } = fakeOrganizationDatabase()
    const held = heldOrganizationInMemory()
    const markResolved = vi.fn()
    const { client } = tokenClient(tokenFor('ada'))
    const context = createOrganizationContext({
      client,
      database: Promise.resolve(database),
      held,
      bootstrapGate: { markResolved },
    })
    // The load publishes `resolving` before its first wait, so this already holds when the
    // constructor function returns.
    expect(context.snapshot().status).toBe('resolving')
    expect(context.current()).toBeNull()
    expect(await workingOrganizationOf(context)).toEqual({ organizationId: CORE })
    await calm()
    expect(context.snapshot()).toMatchObject({ status: 'ready', userId: 'ada', rung: 'first', error: null })
    expect({ held: held.read('ada'), reads: reads() }).toEqual({
      held: CORE,
      reads: { memberships: 1, organizations: 1, choices: 1 },
    })
    expect(markResolved).toHaveBeenCalledOnce()
  })

  test('with a held choice the account is not read, and a linked one comes before it', async () => {
    // FOREIGN is no membership, so the first load falls through to the held BETA. The second load
    // gets ACME, which wins. Because `holdResolved` is false, ACME is not written and BETA is
    // still held afterwards.
    const linked = vi.fn().mockReturnValueOnce(FOREIGN).mockReturnValueOnce(ACME)
    const { context, held, reads } = await page({ linked, holdResolved: false })
    held.write('ada', BETA)
    expect(await context.load()).toMatchObject({ organizationId: BETA, rung: 'held' })
    expect(await context.load()).toMatchObject({ organizationId: ACME })
    expect({ held: held.read('ada'), reads: reads() }).toEqual({
      held: BETA,
      reads: { memberships: 2, organizations: 2, choices: 0 },
    })
  })

  test('account choices bring favourites and the startup organization, and favourites may fail', async () => {
    const { context, stored, database, names } = await page({ accountChoices: true })
    stored.favourites = [CORE]
    await database.setStartupOrganization(BETA)
    expect(await context.load()).toMatchObject({ organizationId: BETA, rung: 'startup', startupOrganizationId: BETA })
    // Failing favourites do not fail the load: the [CORE] known from the load before is kept, and
    // still puts Core ahead of Acme and Beta.
    database.listFavouriteOrganizations.mockRejectedValue(new Error('down'))
    expect(await context.load()).toMatchObject({ status: 'ready', favourites: [CORE] })
    expect(names()).toEqual(['Core', 'Acme', 'Beta'])
  })

  test('a link is followed and its outcome told', async () => {
    const onDecision = vi.fn()
    const { context } = await page({ link: { source: () => '?org=beta', onDecision } })
    expect(await context.load()).toMatchObject({ organizationId: BETA, rung: 'link' })
    expect(onDecision.mock.calls).toMatchObject([[{ kind: 'honoured' }]])
  })

  test('an organization that the person has left lapses; with none left the held one is cleared', async () => {
    const onLapse = vi.fn()
    const { context, leave, held } = await page({ onLapse, clearStaleHeld: true })
    await context.load()
    // CORE is still held when the next load runs, but it is no longer among the memberships, so
    // the choice moves to ACME and the lapse is told with both organizations.
    leave(CORE)
    await context.load()
    expect(onLapse.mock.calls).toMatchObject([[{ was: { id: CORE }, now: { id: ACME } }]])
    leave(ACME)
    leave(BETA)
    expect(await context.load()).toMatchObject({ status: 'none', userId: 'ada', error: 'no-memberships' })
    // ACME was held and is not in the now empty list, so `clearStaleHeld` removes it. Without that
    // option a load that finds no memberships leaves the held id where it is.
    expect(held.read('ada')).toBeNull()
    expect(await workingOrganizationOf(context)).toBeUndefined()
    await expect(context.ensureOrgId()).rejects.toThrow(
      'No organization: this account is not an active member of any organization.',
    )
  })

  test('the latest load wins over an older one that ends late', async () => {
    const { context, database } = await page()
    const late = Promise.withResolvers<never[]>()
    database.listMemberships.mockReturnValueOnce(late.promise)
    const older = context.load()
    // The older load has to reach the database before the newer one starts. Otherwise it would
    // stop at its first check, and the newer load would be handed the late promise and hang.
    await calm()
    await context.load()
    late.resolve([])
    // Had the empty list been published, the status would be `none`. An abandoned load still
    // resolves, with whatever snapshot is current by then.
    expect(await older).toMatchObject({ status: 'ready', organizationId: CORE })
  })

  test('a refresh joins the load under way and keeps its gap', async () => {
    const { context, database } = await page({ refreshGapMs: 1000 })
    // The first refresh loads, the second joins it, and the one after falls within the gap: one
    // read so far. The forced refresh makes two. After 1000 ms the age is no longer below the gap,
    // so the last makes three.
    await Promise.all([context.refresh(), context.refresh()])
    await context.refresh()
    expect(database.listMemberships).toHaveBeenCalledTimes(1)
    await context.refresh({ force: true })
    await vi.advanceTimersByTimeAsync(1000)
    await context.refresh()
    expect(database.listMemberships).toHaveBeenCalledTimes(3)
  })

  test('disposing lets waiters go and publishes nothing more', async () => {
    const { context, database, become } = await page()
    // This read never ends, so only the disposal can release the waiter. Afterwards neither
    // signing out nor `load` replaces the snapshot, which is why the very same object comes back.
    database.listMemberships.mockReturnValueOnce(new Promise(() => {}))
    const waiting = context.settled()
    await calm()
    context.dispose()
    const last = await waiting
    await become(null)
    expect(await context.load()).toBe(last)
  })
})

describe('when the organizations cannot be read', () => {
  const message = 'Your organizations could not be read: down'

  test('a waiting operation tries again, at most every five seconds', async () => {
    const { context, database } = await page()
    database.listMemberships.mockRejectedValue(new Error('down'))
    expect(await context.load()).toMatchObject({ status: 'error', error: message })
    // `load` made the first read and this call makes the second, since an error may be tried
    // again. The `settled` below comes within five seconds of that retry, so it returns the error
    // without a third read.
    await expect(context.ensureOrgId()).rejects.toThrow(
      `No organization: your organizations could not be checked (${message}).`,
    )
    await context.settled()
    expect(database.listMemberships).toHaveBeenCalledTimes(2)
    database.listMemberships.mockReset()
    await vi.advanceTimersByTimeAsync(5000)
    expect(await context.ensureOrgId()).toBe(CORE)
  })

  test('unavailable custody is given twelve seconds', async () => {
    const { context, database } = await page()
    database.listMemberships.mockRejectedValue(new SessionCustodyUnavailableError('read', 'timed out'))
    const waiting = context.ensureOrgId().catch((failure) => failure.reason)
    // While custody is unavailable the error is held back and the snapshot stays `resolving`, so
    // the waiting operation is not refused until the full 12,000 ms have passed.
    await vi.advanceTimersByTimeAsync(11_999)
    expect(context.snapshot().status).toBe('resolving')
    await vi.advanceTimersByTimeAsync(1)
    expect(await waiting).toBe('unreadable')

    // This load fails too and starts another twelve seconds of patience. The successful load after
    // it must cancel that timer, or the old error would replace `ready` once the time is up.
    await context.load()
    database.listMemberships.mockReset()
    await context.load()
    await vi.advanceTimersByTimeAsync(12_000)
    expect(context.snapshot().status).toBe('ready')
  })

  test('the page goes on with the cached choice, and later with its own last one', async () => {
    const { context, database, names } = await page({ cached: cacheOf('ada') })
    database.listMemberships.mockRejectedValueOnce(new Error('down'))
    expect(await context.load()).toMatchObject({
      status: 'unchecked',
      organizationId: ACME,
      rung: 'held',
      error: message,
    })
    // The cached list has Acme first, but BETA is the cached favourite and moves ahead. The cached
    // organization may be acted in although it is `unchecked`.
    expect({ names: names(), current: context.current() }).toEqual({ names: ['Beta', 'Acme'], current: ACME })
    await context.load()
    database.listMemberships.mockRejectedValueOnce(new Error('down'))
    // CORE comes from the successful load in between. The context's own last choice goes before
    // the cache, which would still say ACME.
    expect(await context.load()).toMatchObject({ status: 'unchecked', organizationId: CORE })
  })

  test('the next person is not left in the former one’s organizations', async () => {
    const { context, database, become } = await page({ cached: cacheOf('ada') })
    await context.load()
    database.listMemberships.mockRejectedValue(new Error('down'))
    await become(tokenFor('bob'))
    // The cache has nothing for bob, and what is known of ada must not be carried over to him.
    // With no earlier choice of his own, the failure shows as an error with an empty list.
    expect(context.snapshot()).toMatchObject({ status: 'error', organizationId: null, memberships: [] })
  })
})

test('the context follows the session', async () => {
  const { context, become, held, database } = await page()
  await context.load()
  // A renewed token for the same person causes no read, because the snapshot is already `ready`
  // for ada.
  await become(tokenFor('ada', 7200))
  expect(database.listMemberships).toHaveBeenCalledTimes(1)
  await become(tokenFor('bob'))
  expect(context.snapshot()).toMatchObject({ status: 'ready', userId: 'bob' })
  await become(null)
  expect({ memberships: context.snapshot().memberships, held: held.read('bob') }).toEqual({
    memberships: [],
    held: null,
  })
  await expect(context.ensureOrgId()).rejects.toThrow('No organization: nobody is signed in.')
  // Signing out left `none` with the error `signed-out`, so the return of ada starts a new load.
  await become(tokenFor('ada'))
  expect(context.snapshot()).toMatchObject({ status: 'ready', userId: 'ada' })
})

describe('choosing', () => {
  test('a switch is held and recorded in the account, and stays when that fails', async () => {
    const { context, held, stored, database } = await page()
    await context.switchTo(BETA)
    expect({ held: held.read('ada'), lastActive: stored.choices.last_active_organization_id }).toEqual({
      held: BETA,
      lastActive: BETA,
    })
    // The switch is held and shown before the account is told, so the rejection reaches the caller
    // while ACME stays chosen. FOREIGN is turned down before anything changes, hence the same
    // snapshot object afterwards.
    database.setLastActiveOrganization.mockRejectedValue(new Error('down'))
    await expect(context.switchTo(ACME)).rejects.toThrow('down')
    const switched = context.snapshot()
    expect(switched).toMatchObject({ status: 'ready', organizationId: ACME, rung: 'switched' })
    await expect(context.switchTo(FOREIGN)).rejects.toThrow(`You are not an active member of organization ${FOREIGN}.`)
    expect(context.snapshot()).toBe(switched)
  })

  test('an open admin seat is acted in, if it is one of the person’s organizations', async () => {
    const seat = { laneOpen: true, organizationId: ACME }
    const { context } = await page({ adminSeat: () => seat })
    expect({ actingIn: await context.ensureOrgId(), workingIn: context.snapshot().organizationId }).toEqual({
      actingIn: ACME,
      workingIn: CORE,
    })
    // The seat is asked for anew at each call, so changing the object is enough. A seat in FOREIGN
    // is ignored and CORE is used again, while an id named by the caller is returned without
    // looking at seat or memberships.
    seat.organizationId = FOREIGN
    expect({ current: context.current(), named: await context.ensureOrgId(BETA) }).toEqual({
      current: CORE,
      named: BETA,
    })
  })

  test('the startup organization shows once it is stored', async () => {
    const { context, database } = await page()
    await context.setStartup(BETA)
    database.setStartupOrganization.mockRejectedValue(new Error('down'))
    await expect(context.setStartup(ACME)).rejects.toThrow('down')
    expect(context.snapshot().startupOrganizationId).toBe(BETA)
  })

  test('a favourite shows at once; when its write fails, only that one is taken back', async () => {
    const { context, database, names } = await page()
    const write = Promise.withResolvers<void>()
    database.setOrganizationFavourite.mockReturnValueOnce(write.promise)
    const failing = context.setFavourite(BETA, true)
    await context.setFavourite(CORE, true)
    // Beta and Core are both favourites here and stand in name order. Once Beta's write fails, it
    // goes back behind Acme and the later change to Core is kept.
    expect(names()).toEqual(['Beta', 'Core', 'Acme'])
    write.reject(new Error('down'))
    await expect(failing).rejects.toThrow('down')
    expect({ favourites: context.snapshot().favourites, names: names() }).toEqual({
      favourites: [CORE],
      names: ['Core', 'Acme', 'Beta'],
    })
  })

  test('after failed writes the favourites are the stored ones, in their order', async () => {
    const { context, database, stored } = await page()
    stored.favourites = [BETA, CORE]
    // This context was made without `accountChoices`, so the stored favourites have to be fetched
    // before they can be changed.
    await context.readFavourites()
    database.setOrganizationFavourite.mockRejectedValue(new Error('down'))
    // Removing BETA leaves [CORE], adding ACME gives [CORE, ACME] and removing it gives [CORE]
    // again. When the writes have failed, BETA returns to its stored place 0, and ACME, which was
    // not stored, stays out.
    await Promise.allSettled([
      context.setFavourite(BETA, false),
      context.setFavourite(ACME, true),
      context.setFavourite(ACME, false),
    ])
    expect(context.snapshot().favourites).toEqual([BETA, CORE])
  })
})

test('a refusal of the organization chooses anew, but not in a loop', async () => {
  const { context, leave, database } = await page()
  const refusal = { detail: { code: 'organization_not_member' } }
  await context.load()
  leave(CORE)
  expect(await context.handleRefusal(403, refusal)).toBe('lapsed')
  expect(context.current()).toBe(ACME)
  // The same refusal within thirty seconds is not acted on, so a server that keeps refusing cannot
  // cause load after load. The `retry` that follows does not load either, which leaves two reads:
  // the first load and one recheck.
  expect(await context.handleRefusal(403, refusal)).toBeNull()
  expect(await context.handleRefusal(503, { organization_admission: 'unverifiable' })).toBe('retry')
  expect(database.listMemberships).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await context.handleRefusal(403, refusal)).toBe('lapsed')
})
