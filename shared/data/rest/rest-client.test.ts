/*
 * Sends requests through the REST client to a scripted database, which records each request and
 * answers as the test tells it. One half checks what goes out: headers, method, address and body.
 * The other checks that failures of every tested kind come back as an error in the answer, without
 * a throw or a second request.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { scriptedDb, wireError } from '../testing/scripted-db'
import { isLostWrite, writeResponse } from '../wire/lost-write'

test('the token is asked at every request, and without one the key goes alone', async () => {
  const tokens = ['first', '', 'third']
  const { client, sent } = scriptedDb(undefined, { accessToken: () => tokens.shift() })
  // Built once and sent anew at each await, so the token is asked three times. An empty token
  // counts as none and leaves the header out.
  const request = client.schema('app').from('notes').select('*')
  for (let times = 0; times < 3; times++) await request
  expect(sent.map(({ headers }) => [headers.apikey, headers.authorization])).toEqual([
    ['key', 'Bearer first'],
    ['key', undefined],
    ['key', 'Bearer third'],
  ])
})

// Undefined arguments are dropped. In a list, text that would be misread is quoted: a comma would
// split the item, and a bare NULL would be no text. What an address cannot carry turns the read
// into a POST.
test.for([
  [{ a: 'x', b: 2, c: undefined }, 'GET', 'a=x&b=2'],
  [{ a: ['x', 'y,z', 'q"', 'NULL', '', 3] }, 'GET', 'a={x,"y,z","q\\"","NULL","",3}'],
  [{ a: null }, 'POST', ''],
  [{ a: { b: 1 } }, 'POST', ''],
  [{ a: [[1]] }, 'POST', ''],
  [{ a: [null] }, 'POST', ''],
] as const)('a read of a function with %j goes as %s', async ([args, method, query]) => {
  const { client, sent } = scriptedDb()
  await client.schema('app').rpc('f', args, { get: true })
  expect(sent).toMatchObject([{ method, query, body: method === 'POST' ? args : undefined }])
})

test('a name cannot lead to another path', async () => {
  const { client, sent } = scriptedDb()
  await client.schema('app').rpc('../../../auth/v1/logout')
  expect(sent[0]?.path).toBe('/rest/v1/rpc/..%2F..%2F..%2Fauth%2Fv1%2Flogout')
})

// The last case is a success by its status, but its body is not JSON.
test.for([
  [404, ''],
  [404, '[]'],
  [500, 'null'],
  [503, '<html>'],
  [200, '<html>'],
] as const)('status %s with the body "%s" is a failure, asked once', async ([status, body]) => {
  const { client, sent } = scriptedDb(() => new Response(body, { status }))
  const answer = await client.schema('app').from('notes').select('*')
  expect(answer).toMatchObject({ data: null, status, error: wireError({ message: body, code: '' }) })
  expect(sent).toHaveLength(1)
})

// The code must not be empty, since an empty one says that the database was not reached.
test.for([413, 414, 431])('status %s is no silence of the network', async (status) => {
  const { client } = scriptedDb(() => new Response('', { status }))
  const { error } = await client.schema('app').from('notes').select('*')
  expect(error).toMatchObject({ code: '54000', message: 'That was too much for one request.' })
})

test('a request without a response gives an error with status 0 and no code, and is not repeated', async () => {
  const { client, sent } = scriptedDb(() => Promise.reject(new TypeError('Load failed')))
  const answer = await client.schema('app').from('notes').select('*')
  expect(answer).toMatchObject({ status: 0, error: { message: 'TypeError: Load failed', code: '' } })
  expect(sent).toHaveLength(1)
})

// Online, the write may have arrived before the connection broke, so it counts as lost and the
// network's own words are replaced. Offline, they are kept.
test.for([
  ['may have been saved', true],
  ['has not left where there was no network', false],
] as const)('a write without a response %s', async ([, onLine]) => {
  vi.stubGlobal('navigator', { onLine })
  onTestFinished(() => void vi.unstubAllGlobals())
  const { client } = scriptedDb(() => Promise.reject(new TypeError('Load failed')))
  const { error } = writeResponse(
    await client
      .schema('app')
      .from('notes')
      .insert([{ name: 'a' }]),
  )
  expect([error?.message?.includes('Load failed'), isLostWrite(error)]).toEqual([!onLine, onLine])
})
