import { tokenFor } from '@quendal/auth/testing/tokens'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { bridgeCustodyStore, companyAppBridge } from './bridge'
import { createPageTokenClient } from './page-client'

afterEach(() => void vi.unstubAllGlobals())

test('only an object that can tell the session is the bridge', () => {
  expect(companyAppBridge()).toBeNull()
  vi.stubGlobal('companyApp', { session: 'no' })
  expect(companyAppBridge()).toBeNull()
  const bridge = { session() {} }
  vi.stubGlobal('companyApp', bridge)
  expect(companyAppBridge()).toBe(bridge)
})

test('an expired token still names its person, until the bridge signs them out', async () => {
  let session: { accessToken: string } | null = { accessToken: tokenFor('ada', -3600) }
  const store = bridgeCustodyStore({ session: async () => session, signOut: async () => (session = null) })
  const events: string[] = []
  store.onChange((event) => events.push(event))

  expect(await store.refresh()).toMatchObject({ user: { id: 'ada' }, expires_in: 0 })
  await store.signOut({ scope: 'local' })
  await expect(store.refresh()).rejects.toThrow("Signing in is done by this app's own sign-in")
  expect(events).toEqual(['INITIAL_SESSION', 'SIGNED_OUT'])
})

test('a renewal names the token that was refused, so that the same one is not given again', async () => {
  const [first, second] = [tokenFor('ada', 1800), tokenFor('ada', 3600)]
  const session = vi.fn(async (refused?: string) => ({ accessToken: refused === first ? second : first }))
  const store = bridgeCustodyStore({ session })
  expect([await store.accessToken(), (await store.refresh()).access_token]).toEqual([first, second])
})

test('the page client sends through the fetch that the page has by then', async () => {
  const client = createPageTokenClient({ url: 'https://database.test', publishableKey: 'key', session: () => '' })
  vi.stubGlobal('fetch', async () => Response.json('kept'))
  expect((await client.schema('app').rpc('f')).data).toBe('kept')
})

test('a page that has taken its bridge leaves none for the code that it runs, and listens to no other', async () => {
  // A bridge stays taken for as long as the page lives, so this test loads the module anew.
  vi.resetModules()
  onTestFinished(() => void vi.resetModules())
  const { takeCompanyAppBridge, companyAppBridge } = await import('./bridge')
  const bridge = { session() {} }
  Object.assign(globalThis, { companyApp: bridge })
  expect(takeCompanyAppBridge()).toBe(bridge)
  expect('companyApp' in globalThis).toBe(false)
  vi.stubGlobal('companyApp', { session: () => 'forged' })
  expect(companyAppBridge()).toBe(bridge)
})
