/*
 * Tests the `fetch` that `createFetch` makes, with real requests to one site that is started
 * before the tests and stopped after them. The shared `fetch` holds the local authority. Tests
 * that need another trust or environment make a client of their own, so that none inherits a
 * dispatcher with the wrong settings.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { localTrust } from '@quendal/local-platform/certificates'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { startSite } from '../testing/site'
import { createFetch } from './fetch'

const site = await startSite()
const fetch = createFetch(await localTrust())
afterAll(site.stop)

test('it reaches *.localhost, also with a request object and across a redirect', async () => {
  // Status 307 keeps the method and the body, so "sent" has to go out twice. That works because
  // `createFetch` reads the request's body into a buffer before it sends anything.
  const address = site.address('/first', { status: '307', to: site.address('/second', { html: 'there' }, 'chat') })
  const response = await fetch(new Request(address, { method: 'POST', headers: { 'X-A': 'b' }, body: 'sent' }))
  expect(await response.text()).toBe('there')
  expect(site.requestsFor('/second')).toMatchObject([{ method: 'POST', body: 'sent', headers: { 'x-a': 'b' } }])
})

test('the local authority counts for no other host, and for nobody who was not given it', async () => {
  const code = 'UNABLE_TO_VERIFY_LEAF_SIGNATURE'
  const untrusted = { message: `fetch failed (${code})`, cause: { code } }
  // The same server and port, but under a name that does not end in `.localhost`, so the hop goes
  // to the outward agent, which lacks the local authority.
  const elsewhere = site.address('/').replace('www.orvek.localhost', '127.0.0.1')
  await expect(fetch(site.address('/', { to: elsewhere }))).rejects.toMatchObject(untrusted)
  await expect(createFetch(null)(site.address('/'))).rejects.toMatchObject(untrusted)
  // Who develops with certificates of their own often has this in all that they start.
  vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0')
  onTestFinished(() => void vi.unstubAllEnvs())
  await expect(createFetch(null)(site.address('/'))).rejects.toMatchObject(untrusted)
  await expect(fetch(elsewhere)).rejects.toMatchObject(untrusted)
})

test("other hosts are reached through the environment's proxy, local ones past it", async () => {
  const tunnels: unknown[] = []
  // Notes the host and port that a tunnel is asked for, then refuses it, so the test needs no
  // outside network.
  const proxy = createServer().on('connect', (request, socket) => {
    tunnels.push(request.url)
    socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
  })
  await once(proxy.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void proxy.close())
  const env = { HTTPS_PROXY: `http://127.0.0.1:${(proxy.address() as AddressInfo).port}` }
  const proxied = createFetch(await localTrust(), env)

  await expect(proxied('https://apps.example/')).rejects.toThrow()
  expect(await (await proxied(site.address('/', { html: 'near' }))).text()).toBe('near')
  // The local request did succeed, so its absence here shows that it went past the proxy.
  expect(tunnels).toEqual(['apps.example:443'])
})
