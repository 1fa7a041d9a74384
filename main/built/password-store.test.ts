import { expect, test, vi } from 'vitest'
import { passwordStoreSwitch } from './password-store'

const KEYRING = [['password-store', 'gnome-libsecret']]

test.for([
  ['linux', [], KEYRING],
  ['linux', ['--password-stores'], KEYRING],
  ['linux', ['--password-store=basic'], []],
  ['linux', ['--password-store'], []],
  ['darwin', [], []],
] as const)('on %s with %j', ([system, args, added]) => {
  const addSwitch = vi.fn()
  passwordStoreSwitch({ system, args, addSwitch })
  expect(addSwitch.mock.calls).toEqual(added)
})
