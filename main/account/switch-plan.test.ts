import { expect, test } from 'vitest'
import type { ListedApp } from '../app-list'
import { switchPlan } from './switch-plan'

const row = (id: string, suggestion?: string) => ({ id, ...(suggestion && { suggestion }) }) as ListedApp
const keysOf = (ids: string) => [...ids].map((id) => `app-${id}`)

// Installed: a and b from before, q added by Q during the hold, r by R.
const installation = {
  keys: keysOf('abqr'),
  adders: new Map([
    ['app-q', 'Q'],
    ['app-r', 'R'],
  ]),
}

test.each([
  ['the shared app and their own addition stay', [row('a'), row('z')], false, 'azq', '', 'br'],
  ['another’s addition goes even when listed', [row('r')], false, 'q', '', 'abr'],
  ['a suggestion keeps nothing', [row('a', 'a')], false, 'q', '', 'abr'],
  ['with the owner unknown the old apps stay, unchecked', [row('a')], true, 'abq', 'b', 'r'],
])('%s', (_, list, ownerUnknown, keep, unchecked, remove) => {
  expect(switchPlan('Q', list, ownerUnknown, installation)).toEqual({
    keep: new Set(keysOf(keep)),
    unchecked: keysOf(unchecked),
    remove: keysOf(remove),
  })
})
