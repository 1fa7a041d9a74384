import { localTrust } from '@quendal/local-platform/certificates'
import { afterAll, expect, test } from 'vitest'
import { startSite } from '../testing/site'
import { createFetch } from './fetch'

const site = await startSite()
const fetch = createFetch(await localTrust())
afterAll(site.stop)

test('it reaches *.localhost, also with a request object and across a redirect', async () => {
  const address = site.address('/first', { status: '307', to: site.address('/second', { html: 'there' }, 'chat') })
  const response = await fetch(new Request(address, { method: 'POST', headers: { 'X-A': 'b' }, body: 'sent' }))
  expect(await response.text()).toBe('there')
  expect(site.requestsFor('/second')).toMatchObject([{ method: 'POST', body: 'sent', headers: { 'x-a': 'b' } }])
})

test('the local authority counts for no other host, and for nobody who was not given it', async () => {
  const untrusted = { cause: { code: 'UNABLE_TO_VERIFY_LEAF_SIGNATURE' } }
  const elsewhere = site.address('/').replace('www.orvek.localhost', '127.0.0.1')
  await expect(fetch(site.address('/', { to: elsewhere }))).rejects.toMatchObject(untrusted)
  await expect(createFetch(null)(site.address('/'))).rejects.toMatchObject(untrusted)
})
