import { expect, test, vi } from 'vitest'
import { QuietSignIns } from './quiet'

const USUAL = {
  profile: 'persist:account' as string | null | Error,
  online: true,
  signsIn: true,
  problem: null as string | null,
  unreached: false,
}

function quietWith(first: Partial<typeof USUAL> = {}) {
  const world = { ...USUAL, ...first }
  const signIn = {
    signInQuietly: vi.fn(async () => world.signsIn),
    accessToken: async () => 'token',
    get problem() {
      return world.problem
    },
    get unreached() {
      return world.unreached
    },
  }
  const quiet = new QuietSignIns({
    emptied: async () => {},
    profileOf: async () => (world.profile instanceof Error ? Promise.reject(world.profile) : world.profile),
    openerIn: () => () => () => {},
    isOnline: () => world.online,
  })
  return { world, signIn, quiet, ask: () => quiet.tokenFor(signIn, 'planner') }
}

test.for([
  ['ran out', { signsIn: false }, null],
  ['found nobody', { profile: null }, 'token'],
  ['could not read the profiles', { profile: new Error('No jar') }, 'token'],
  ['found the port busy', { signsIn: false, problem: 'Another program…' }, 'token'],
  ['reached nobody', { signsIn: false, unreached: true }, 'token'],
  ['began without a network', { signsIn: false, online: false }, 'token'],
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
