import { expect, test, vi } from 'vitest'
import { QuietSignIns } from './quiet'
import type { SignInFailure } from './sign-in'

const USUAL = {
  profile: 'persist:account' as string | null | Error,
  online: true,
  signsIn: true,
  failure: null as SignInFailure | null,
}

function quietWith(first: Partial<typeof USUAL> = {}) {
  const world = { ...USUAL, ...first }
  const signIn = {
    signInQuietly: vi.fn(async () => world.signsIn),
    accessToken: vi.fn(async (): Promise<string | null> => 'token'),
    get failure() {
      return world.failure
    },
  }
  const quiet = new QuietSignIns({
    emptied: async () => {},
    profileOf: async () => (world.profile instanceof Error ? Promise.reject(world.profile) : world.profile),
    openerIn: () => () => ({ isLoading: () => false, close() {} }),
    isOnline: () => world.online,
  })
  return { world, signIn, quiet, ask: () => quiet.tokenFor(signIn, 'planner') }
}

test.for([
  ['was refused', { signsIn: false, failure: 'refused' }, null],
  ['found nobody', { profile: null }, 'token'],
  ['could not read the profiles', { profile: new Error('No jar') }, 'token'],
  ['was hindered', { signsIn: false, failure: 'hindered' }, 'token'],
  ['reached nobody', { signsIn: false, failure: 'unreached' }, 'token'],
  ['began without a network', { signsIn: false, failure: 'refused', online: false }, 'token'],
] as const)('after an attempt that %s', async ([, first, next]) => {
  const { world, ask } = quietWith(first)
  expect(await ask()).toBe(null)
  Object.assign(world, USUAL)
  expect(await ask()).toBe(next)
})

test('a sign-out also ends an attempt that was still looking for a profile', async () => {
  const { signIn, quiet, ask } = quietWith()
  const asked = ask()
  quiet.forgo(signIn)
  expect({ asked: await asked, ask: await ask(), signInQuietly: signIn.signInQuietly.mock.calls }).toEqual({
    asked: null,
    ask: null,
    signInQuietly: [],
  })
})

test('an app whose session has ended since is signed in once more, for all pages that ask', async () => {
  const { signIn, ask } = quietWith()
  await ask()
  signIn.accessToken.mockResolvedValueOnce(null).mockResolvedValueOnce(null)
  expect(await Promise.all([ask(), ask()])).toEqual(['token', 'token'])
  expect(signIn.signInQuietly).toHaveBeenCalledTimes(2)
  signIn.accessToken.mockResolvedValue(null)
  expect(await ask()).toBe(null)
  expect(signIn.signInQuietly).toHaveBeenCalledTimes(3)
})
