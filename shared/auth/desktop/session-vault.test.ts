/*
 * Runs the session vault against a fake OS cipher and a store in memory, to check what is kept,
 * deleted or sealed again as the cipher's behaviour changes. `computer` builds one store and one
 * cipher, and each vault made from it stands for another run of the app on the same machine. Tests
 * usually save under one behaviour, switch the cipher, and then load through a new vault. The last
 * tests cover the identity, which is stored unsealed beside the session.
 */
import { type CipherBehaviour, FakeCipher } from '@quendal/window-layer/fake/cipher'
import { afterEach, expect, test, vi } from 'vitest'
import { osSecretCipher } from './cipher'
import type { ValueStore } from './sealed-values'
import { SessionVault } from './session-vault'

const KEY = 'auth.session.v1'

function computer(behaviour: CipherBehaviour = 'keyring') {
  const values = new Map<string, unknown>()
  const store: ValueStore = {
    // Keeps the contract of `ValueStore`: an absent key reaches the guard as undefined, and a
    // refused value reads as null.
    get(key, guard) {
      const value = values.get(key)
      return guard(value) ? value : null
    },
    set: (key, value) => void values.set(key, value),
    delete: (key) => void values.delete(key),
  }
  const cipher = new FakeCipher(behaviour)
  // Each vault gets its own `osSecretCipher` over the shared fake, so nothing learned about the
  // keyring carries over to the next run.
  const newVault = (system: NodeJS.Platform = 'linux') => new SessionVault(store, osSecretCipher(cipher, system))
  // Latin-1 turns each byte into one character, so the seal's prefix can be matched and the plain
  // text searched for.
  const sealed = () => Buffer.from(String(values.get(KEY)), 'base64').toString('latin1')
  return { values, cipher, newVault, sealed, logged: vi.spyOn(console, 'error').mockImplementation(() => {}) }
}

afterEach(() => vi.restoreAllMocks())

test('a session is stored sealed and opens in the next run; the keyring is probed once', async () => {
  const { cipher, newVault, sealed } = computer()
  const seal = vi.spyOn(cipher, 'seal')
  const vault = newVault()
  // The three calls start together, yet must share one probe, which has to finish before the first
  // value is sealed.
  expect(await Promise.all([vault.persistent(), vault.saveSession('old'), vault.saveSession('secret')])).toEqual([
    true,
    true,
    true,
  ])
  expect(seal.mock.calls.flat()).toEqual(['custody-probe', 'old', 'secret'])
  expect(sealed()).toMatch(/^v11/)
  expect(sealed()).not.toContain('secret')
  expect(await newVault().loadSession()).toBe('secret')
})

test.each(['no-keyring', 'plain-text', 'fixed-key', 'refusing'] as const)(
  'with the cipher "%s" nothing is stored, and what was stored goes',
  async (behaviour) => {
    // Saving and loading each get a fresh computer, since either one deletes the earlier session
    // and would leave the other nothing to remove.
    for (const [use, nothing] of [
      [(vault: SessionVault) => vault.saveSession('new'), false],
      [(vault: SessionVault) => vault.loadSession(), null],
    ] as const) {
      const { values, cipher, newVault } = computer()
      await newVault().saveSession('earlier')
      cipher.behave(behaviour)
      const vault = newVault()
      const result = await use(vault)
      expect({ result, persistent: await vault.persistent(), stored: values.size }).toEqual({
        result: nothing,
        persistent: false,
        stored: 0,
      })
    }
  },
)

test('a locked keyring is waited for, and the session is still there afterwards', async () => {
  const { cipher, newVault } = computer()
  await newVault().saveSession('secret')
  cipher.behave('locked')
  // Not awaited yet, because the keyring is unlocked only by the line after it.
  const loading = newVault().loadSession()
  cipher.behave('keyring')
  expect(await loading).toBe('secret')
})

test('what a keyring has sealed that was left locked stays, and opens in a run that unlocks it', async () => {
  const { cipher, newVault } = computer()
  await newVault().saveSession('secret')
  // Loading gives null here as well, but a locked cipher keeps `load` from deleting the value, so
  // a later run can still open it.
  cipher.behave('left-locked')
  const vault = newVault()
  expect({ session: await vault.loadSession(), persistent: await vault.persistent() }).toEqual({
    session: null,
    persistent: false,
  })
  cipher.behave('keyring')
  expect(await newVault().loadSession()).toBe('secret')
})

test('after one refused seal the vault no longer counts as persistent, although saving goes on', async () => {
  const { values, cipher, newVault, logged } = computer()
  const vault = newVault()
  // This save succeeds first, so that the refusal below hits the sealing of a value in a vault
  // that has already worked.
  await vault.saveSession('earlier')
  cipher.behave('refusing')
  expect(await vault.saveSession('secret')).toBe(false)
  // The failed save also removes the earlier session; otherwise the next run would bring back an
  // outdated one.
  expect(values.size).toBe(0)
  expect(logged.mock.calls).toEqual([
    ['auth/desktop: the OS refused to seal a value; it is kept only until quit', new Error('the keyring refused')],
  ])

  // The refusal is remembered for the life of the vault: a later save can return true while
  // `persistent` stays false.
  cipher.behave('keyring')
  expect({ saved: await vault.saveSession('secret'), persistent: await vault.persistent() }).toEqual({
    saved: true,
    persistent: false,
  })
})

test('what another keyring has sealed is removed', async () => {
  const { values, cipher, newVault } = computer()
  await newVault().saveSession('secret')
  cipher.behave('other-keyring')
  // Deciphering fails, which `open` treats as a value of no further use: it deletes it and returns
  // null.
  expect(await newVault().loadSession()).toBeNull()
  expect(values.size).toBe(0)
})

test('a value is sealed again when the system asks, and stays readable when that fails', async () => {
  // On macOS the fixed-key seal is accepted and stored, while the same behaviour on Linux stores
  // nothing, as the table above shows.
  const { cipher, newVault, sealed } = computer('fixed-key')
  await newVault('darwin').saveSession('secret')
  cipher.behave('keyring')
  // The one rejection is used up by the resealing in the first load. That load still returns the
  // session and leaves the v10 seal in place; the second load seals it anew as v11.
  vi.spyOn(cipher, 'seal').mockRejectedValueOnce(new Error('not now'))

  expect(await newVault('darwin').loadSession()).toBe('secret')
  expect(sealed()).toMatch(/^v10/)
  expect(await newVault('darwin').loadSession()).toBe('secret')
  expect(sealed()).toMatch(/^v11/)
})

test.each([
  [{ userId: 'ada', email: null }, true],
  [{ userId: 'ada', email: 'ada@example.com', clientId: 'app' }, true],
  [{ userId: '', email: null }, false],
  [{ userId: 'ada', email: 7 }, false],
  [{ userId: 'ada', email: null, clientId: '' }, false],
  ['ada', false],
])('the identity %j is read: %s', (identity, isRead) => {
  const { values, newVault } = computer()
  // Written past `saveIdentity`, whose parameter type would not admit the broken shapes.
  values.set('auth.identity.v1', identity)
  expect(newVault().loadIdentity()).toEqual(isRead ? identity : null)
})

test('the identity outlives its session, but not a sign-out', async () => {
  const { values, newVault } = computer()
  const vault = newVault()
  vault.saveIdentity({ userId: 'ada', email: null })
  await vault.saveSession('secret')
  vault.deleteSession()
  expect([...values.keys()]).toEqual(['auth.identity.v1'])
  // Saved again so that `clear` has both keys to remove.
  await vault.saveSession('secret')
  vault.clear()
  expect(values.size).toBe(0)
})
