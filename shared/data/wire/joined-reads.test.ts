/*
 * Checks that sentOnce lets identical reads share one request in flight and keeps apart those
 * whose rows could differ. The tests start reads without awaiting each one, so that they overlap,
 * and then look at what the scripted database was sent. Where timing matters, heldDb keeps the
 * answers back until release, and each row carries the index of its request, so the data itself
 * shows which reads were joined.
 */
import { bindCustodyClient, tokenCustodyStore } from '@quendal/auth/custody'
import { tokenWith } from '@quendal/auth/testing/tokens'
import { expect, test } from 'vitest'
import type { Db } from '../connection/db'
import { withHeaders } from '../rest/requests'
import { type ScriptedOptions, scriptedDb } from '../testing/scripted-db'
import { sentOnce } from './joined-reads'
import { schemaOf } from './schema-of'

const notes = (db: Db, headers = {}) => withHeaders(schemaOf(db, 'app').from('notes').select('*'), headers)

/** Its answers wait for `release`. Each tells which request it answers. */
function heldDb(options?: ScriptedOptions) {
  // One promise holds back all answers of this database, so a request sent after the release is
  // answered without waiting.
  const { promise, resolve: release } = Promise.withResolvers<void>()
  return { ...scriptedDb((_, index) => promise.then(() => [{ index }]), options), release }
}

test('identical reads share a request in flight, and each gets rows of its own', async () => {
  const { db, sent } = scriptedDb(() => [{ id: 1 }])
  const [first, second] = await Promise.all([
    sentOnce(db, notes(db, { a: '1', b: '2' })),
    sentOnce(db, notes(db, { B: '2', a: '1' })),
  ])
  expect(sent).toHaveLength(1)
  expect(first).toEqual(second)
  expect((first.data as unknown[])[0]).not.toBe((second.data as unknown[])[0])
  // The first request left the table when its answer came, so this read finds nothing to join and
  // goes out itself.
  await sentOnce(db, notes(db, { a: '1', b: '2' }))
  expect(sent).toHaveLength(2)
})

test('reads that may give different rows do not share a request, and writes never do', async () => {
  const { db, sent } = scriptedDb()
  const write = () => schemaOf(db, 'app').rpc('f')
  const asks = [
    sentOnce(db, notes(db)),
    sentOnce(db, notes(db, { a: '1' })),
    sentOnce(db, notes(db).eq('id', 1)),
    sentOnce(db, notes(db), undefined, true),
    sentOnce(db, schemaOf(db, 'other').from('notes').select('*')),
    sentOnce({ ...db, signedOut: () => true }, notes(db)),
    sentOnce({ ...db, role: 'service' }, notes(db)),
    sentOnce(db, notes(db), AbortSignal.abort()),
    sentOnce(db, write()),
    sentOnce(db, write()),
  ]
  await Promise.all(asks)
  expect(sent).toHaveLength(asks.length)
})

test.for([1, 2])('when %s of two readers leave, only the last one takes the request along', async (leaving) => {
  const { db, sent, release } = heldDb()
  const controllers = [new AbortController(), new AbortController()]
  const [first, second] = controllers.map(({ signal }) => sentOnce(db, notes(db), signal))
  await expect.poll(() => sent).toHaveLength(1)
  for (const controller of controllers.slice(0, leaving)) controller.abort(new DOMException('late', 'TimeoutError'))

  expect(await first).toMatchObject({ status: 0, error: { message: 'TimeoutError: late', code: '' } })
  expect(sent[0]?.signal?.aborted).toBe(leaving === 2)
  // With one reader gone the request is still in the table, so this read joins it and gets index
  // 0. With both gone it was removed, so a second request goes out and gives index 1.
  const third = sentOnce(db, notes(db))
  release()
  expect((await second)?.data).toEqual(leaving === 2 ? null : [{ index: 0 }])
  expect((await third).data).toEqual([{ index: leaving - 1 }])
})

test('a change of session ends the sharing for every client of that session', async () => {
  let person = 'ada'
  const store = tokenCustodyStore({ accessToken: () => tokenWith({ sub: person, exp: 32_503_680_000 }) })
  const clients = [heldDb(), heldDb()]
  for (const { client } of clients) bindCustodyClient(client, store)
  const readAll = () => Promise.all(clients.map(async ({ db }) => (await sentOnce(db, notes(db))).data))

  const asAda = readAll()
  await store.session()
  // Learning the first session is no change of person, so these reads still join the requests of
  // asAda.
  const afterFirstSession = readAll()
  person = 'ben'
  await store.session()
  const asBen = readAll()
  for (const { release } of clients) release()

  const answers = (index: number) => [[{ index }], [{ index }]]
  expect(await Promise.all([asAda, afterFirstSession, asBen])).toEqual([answers(0), answers(0), answers(1)])
})
