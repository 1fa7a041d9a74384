/*
 * Drives the chat's host of the shared platform in three ways: as a page of another origin that
 * shows a token, as the chat's own page, and as a client that keeps eleven streams on one HTTP/2
 * connection. The first two go through the platform's `fetch`. The last opens its connection by
 * hand, since only then is it certain that the requests share one.
 */
import { connect } from 'node:http2'
import { expect, test } from 'vitest'
import { DEMO_PEOPLE } from '../demo'
import { posting, told } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'

const platform = await sharedPlatform()
const { control, settings } = platform
const origin = 'orvek-app://pages'
const authorization = async () => `Bearer ${(await control.session(DEMO_PEOPLE.ada)).access_token}`
const start = (headers: Record<string, string>) =>
  platform.fetch(`${settings.chat}/ai/agents/demo`, posting({ user_input: 'Hello' }, { origin, ...headers }))

test('a page of another origin reaches the agents by its token, and reads which run it has', async () => {
  const response = await start({ authorization: await authorization(), 'x-request-id': 'r' })
  expect(Object.fromEntries(response.headers)).toMatchObject({
    'access-control-allow-origin': origin,
    'access-control-expose-headers': expect.stringMatching(/X-Conversation-ID.*X-Request-ID/),
    'content-type': 'application/x-ndjson',
    'x-request-id': 'r',
  })
  expect(await response.text()).toContain('"t":"Hello"')
  expect(await told(start({ authorization: 'Bearer forged.by.somebody' }))).toMatchObject({ status: 401 })
  // A guest needs no token; the fingerprint header alone names him.
  expect((await start({ 'x-fingerprint-id': 'guest' })).status).toBe(200)
})

test("the chat's own page, which goes by its cookie, stays closed to others", async () => {
  const page = await platform.fetch(settings.chat, { headers: { origin } })
  expect([page.status, page.headers.get('access-control-allow-origin')]).toEqual([200, null])
})

test('while ten answers run over one connection, an eleventh request is answered', async () => {
  // At a minute for each line, the ten answers are still under way when the eleventh request goes
  // out.
  await control.setLives({ answerLine: 60 })
  const address = new URL(settings.chat)
  // The connection goes to the loopback address, so `servername` has to supply the name for which
  // the certificate is checked.
  const client = connect(`https://127.0.0.1:${address.port}`, {
    servername: address.hostname,
    ca: settings.localTrust.authority,
  })
  const token = await authorization()
  const ask = (method: string, path: string) => {
    const stream = client.request({
      ':method': method,
      ':path': path,
      ':authority': address.host,
      authorization: token,
    })
    return new Promise((resolve, reject) => {
      stream.on('response', (headers) => resolve(headers[':status']))
      // Once the headers have come the promise is settled and a later close changes nothing. A
      // stream that closes without headers rejects here instead of leaving the test to hang.
      stream.on('error', reject).on('close', () => reject(new Error('The stream was closed')))
      stream.end(method === 'POST' ? '{"user_input":"Slowly"}' : undefined)
    })
  }
  const answers = Array.from({ length: 10 }, () => ask('POST', '/ai/agents/demo'))
  expect(await Promise.all(answers)).toEqual(answers.map(() => 200))
  expect(await ask('POST', '/ai/cancel/any')).toBe(200)
  await control.addFault({ path: '/ai/cancel', answer: { kind: 'cut', when: 'before' } })
  await expect(ask('POST', '/ai/cancel/any')).rejects.toThrow()
  // The cut stream must not take the connection with it: this request uses the same client.
  expect(await ask('POST', '/ai/cancel/any')).toBe(200)
  client.destroy()
})
