import type { DemoPerson } from '@quendal/local-platform/demo'
import type { Platform } from '@quendal/local-platform/start'
import { Visitor } from '@quendal/local-platform/testing/visitor'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished } from 'vitest'
import { heldSession } from '../../profile-session'
import { QuickSignIn, type QuickSignInHost, signedInCode } from '..'
import { profileOf } from '../host'

export const SCHEME = 'vivazevora'

export const LAND = '/api/company-app/land'
export const HAND = '/api/company-app/hand'
export const APPS = '/api/company-app/apps'
export const CUSTODY = '/api/auth/custody'

/** A general build's quick sign-in on a new fake computer, which talks to the platform. */
export function quickSignInOn(platform: Platform, changes: Partial<QuickSignInHost> = {}) {
  const fake = createFakeLayer({ fetch: platform.fetch })
  onTestFinished(() => fake.dispose())
  const { layer } = fake
  const { web } = platform.settings
  const reports: string[] = []
  const signIn = new QuickSignIn({
    web,
    scheme: SCHEME,
    accountWide: true,
    auth: platform.settings,
    profile: layer.profile,
    emptied: async () => {},
    clock: layer.clock,
    fetch: layer.fetch,
    openExternal: (address) => layer.app.openExternal(address),
    env: {},
    onNotEnded: (key, reason) => reports.push(`${key} not ended: ${reason}`),
    onNotWritten: (key, reason) => reports.push(`${key} not written: ${reason}`),
    onNotOpened: (key, reason) => reports.push(`${key} not opened: ${reason}`),
    ...changes,
  })
  const profile = (key: string) => profileOf(layer, key)
  const sessionOf = (key: string) => heldSession(profile(key), web)

  return {
    signIn,
    fake,
    reports,
    profile,
    sessionOf,
    /** The id of the person who is signed in to each of these profiles. */
    whoIsIn: (...keys: string[]) => Promise.all(keys.map(async (key) => (await sessionOf(key))?.userId ?? null)),
    async signInAs({ email, password }: DemoPerson): Promise<void> {
      expect(await signIn.signInWithPassword(email, password)).toEqual({ ok: true })
    },
    /** As a page in the account profile does it, of which the quick sign-in hears nothing. */
    async signInByPage({ email, password }: DemoPerson): Promise<void> {
      const headers = { 'x-orvek-session-custody': '1', 'content-type': 'application/json' }
      const request = { method: 'POST', headers, body: JSON.stringify({ email, password }) }
      expect((await profile('account').fetch(`${web}${CUSTODY}/password`, request)).status).toBe(200)
    },
    /** The person finishes one of the connect pages that were opened, the last unless told; returns its code. */
    async finishInBrowser(person: DemoPerson, page = -1): Promise<string> {
      await fake.quiet()
      const link = await new Visitor(platform).signIn(fake.opened.at(page) ?? 'no page was opened', person)
      return signedInCode(link, SCHEME) ?? `no code in ${link}`
    },
  }
}
