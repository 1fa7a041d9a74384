/*
 * Checks how a connection finds its organization and what the different kinds of client can do.
 * The first tests change the host binding under one shared client and look at reads of the active
 * organization and at saves, which may wait for it. The later ones cover clients with less to
 * offer: one without schemas, one that only calls functions, and one whose auth cannot be read.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { answeredCall } from '../doors/call-door'
import { organizationOfWrite, read } from '../doors/table'
import type { RestRequest } from '../rest/client'
import { scriptedDb, tableWith, wireAnswer } from '../testing/scripted-db'
import { createDb } from './db'
import { bindHostDb, HOST_CLIENT_PROXY, isUnboundHostProxy } from './host-binding'
import { dbOverHost, dbOverSource } from './host-clients'
import { readAuth } from './read-auth'

const { client } = scriptedDb()
// The binding outlives a test, so it is taken away before the next one starts.
afterEach(() => bindHostDb(null))

test("only the page's client, or a proxy of it, has the page's organization", () => {
  const proxy = { ...client, [HOST_CLIENT_PROXY]: true }
  // Each connection is made anew from the shared client, its proxy and an unrelated client, in
  // that order.
  const organizations = () =>
    [client, proxy, scriptedDb().client].map((client) => createDb({ client }).activeOrganization())
  expect(isUnboundHostProxy(proxy)).toBe(true)
  expect(organizations()).toEqual([null, null, null])

  bindHostDb({ db: () => client, organization: () => 'north' })
  expect(isUnboundHostProxy(proxy)).toBe(false)
  expect(organizations()).toEqual(['north', 'north', null])

  bindHostDb({ db: () => client, organization: () => '' })
  expect(organizations()).toEqual([null, null, null])

  // `JSON.parse` throws on this text, so the host's client cannot be read. That leaves every
  // connection without an organization instead of throwing.
  bindHostDb({ db: () => JSON.parse('throws'), organization: () => 'north' })
  expect(organizations()).toEqual([null, null, null])
})

test("a save waits for the host's organization and refuses in the host's words", async () => {
  // The first wait resolves and every later one rejects, so the order of the saves below matters.
  const awaitOrganization = vi.fn().mockResolvedValueOnce('late').mockRejectedValue(new Error('Nobody is signed in.'))
  bindHostDb({ db: () => client, awaitOrganization })
  const save = (db = createDb({ client })) => organizationOfWrite(db, null, null, 'save')

  expect(await save()).toBe('late')
  await expect(save()).rejects.toMatchObject({ message: 'save: Nobody is signed in.', noOrganization: true })
  // A connection with an organization source of its own never waits.
  await expect(save(createDb({ client, organization: () => null }))).rejects.toThrow('there is nowhere to save this')
  await expect(save({ ...createDb({ client }), role: 'service' })).rejects.toMatchObject({ noOrganization: false })
  // Only the first two saves waited: neither the connection with its own source nor the service
  // role asked the host.
  expect(awaitOrganization).toHaveBeenCalledTimes(2)
})

test("a write goes to the record's organization, else the one named with a reason, else the active one", async () => {
  const db = createDb({ client, organization: () => 'active' })
  // Makes the function that names an organization and says where the name came from.
  const naming = (organizationId: string, organizationFrom: string) => () => ({ organizationId, organizationFrom })
  expect(await organizationOfWrite(db, naming('named', 'chat'), 'own', 'save')).toBe('own')
  // An empty organization on the record counts as none, and the named one is trimmed.
  expect(await organizationOfWrite(db, naming(' named ', 'chat'), '', 'save')).toBe('named')
  expect(await organizationOfWrite(db, () => null, null, 'save')).toBe('active')
  // A blank name or a missing reason refuses the save, even though `active` is there to fall back
  // on.
  for (const port of [naming('  ', 'chat'), naming('named', '')]) {
    await expect(organizationOfWrite(db, port, null, 'save')).rejects.toThrow('(organization rule 3)')
  }
})

test('a client without schemas reads public tables only', async () => {
  const bare = scriptedDb(() => [{ id: 1 }]).client.schema('public')
  bindHostDb({ db: () => bare, organization: () => 'north' })
  const db = dbOverHost(bare)
  // The same client gets the same connection object back.
  expect(dbOverHost(bare)).toBe(db)
  expect(db.activeOrganization()).toBe('north')
  expect(await read(db, tableWith({ schema: 'public' }), 1)).toEqual({ id: 1 })
  await expect(read(db, tableWith(), 1)).rejects.toThrow(
    'from app.notes: The host client has no schema(), so it reads public tables only',
  )
})

test('a data source only calls functions, and says which headers it cannot send', async () => {
  const rpc = vi.fn(async () => wireAnswer({ data: 7 }))
  const db = dbOverSource({ rpc })
  const onHeadersDropped = vi.fn()
  const options = { read: true, headers: { a: '1' }, onHeadersDropped }

  // The null character is dropped from the argument, and only the schema travels with the call.
  expect(await answeredCall(db, 'custom', 'f', { p: 'a\u0000' }, options)).toEqual({ data: 7, error: null })
  expect(rpc.mock.calls).toEqual([['f', { p: 'a' }, { schema: 'custom' }]])
  // The callback gets the names of the unsent headers, not their values.
  expect(onHeadersDropped.mock.calls).toEqual([[['a']]])
  // Headers are merely reported, but an abort signal makes the call fail.
  await expect(answeredCall(db, 'custom', 'f', {}, { signal: new AbortController().signal })).rejects.toThrow(TypeError)
  await expect(read(db, tableWith(), 1)).rejects.toThrow(
    'from app: This data source reads through functions only; app tables are not opened here',
  )
})

test('an auth that throws at every read is a token-only client, not a crash', () => {
  // Every property read on this proxy throws, whichever name is asked for.
  const auth = new Proxy({} as RestRequest, { get: () => JSON.parse('throws') })
  expect(readAuth({ auth })).toEqual({ auth: undefined, tokenOnly: true })
  // No client at all is told apart from one whose auth throws: it is not token-only.
  expect(readAuth(null)).toEqual({ auth: undefined, tokenOnly: false })
  expect(readAuth(client).auth).toHaveProperty('getSession')
})
