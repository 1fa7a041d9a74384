import { expect, test } from 'vitest'
import { newKeys } from '../../../tools/releasing/keys'
import { signedManifest } from '../../../tools/releasing/pages'
import { verifyPagesManifest } from './manifest'

const keys = newKeys()
const GOOD = { version: '1.2.3', bundle: 'a/b.tar.gz', sha256: 'ab', size: 3, bridge: 1, sequence: 1, files: {} }
const signedWith = (change: object) => signedManifest({ ...GOOD, ...change }, keys)

test.for([
  {},
  { version: 'a_b-C' },
  { version: 'current' },
  { version: 'v'.repeat(64) },
  { sequence: 2 ** 53 - 1 },
  { files: { 'a/b.js': 'cd' } },
])('accepts %j', (change) => {
  expect(verifyPagesManifest(signedWith(change), keys.pageKey)).toEqual({ ok: true, payload: { ...GOOD, ...change } })
})

test.for([
  [
    'version',
    ['a/b', '', 'v'.repeat(65), '.', '..', 'a\n', 1, 'current.json', 'Current.JSON.writing', 'a.partial'],
    'the manifest names no valid version',
  ],
  ['bundle', ['/b.tar', 'a/../b.tar', null], "the manifest's bundle path is not relative"],
  ['sha256', [1], 'the manifest is missing sha256, size or bridge'],
  ['size', ['3'], 'the manifest is missing sha256, size or bridge'],
  ['bridge', [undefined], 'the manifest is missing sha256, size or bridge'],
  ['sequence', [0, 1.5, '1', 2 ** 53], 'the manifest names no sequence (a page signed before pages were ordered)'],
  ['files', [null, { '../a': 'ab' }, { '/a': 'ab' }, { a: 1 }], 'the manifest does not list its files'],
] as const)('refuses a bad %s, though it is signed', ([field, values, reason]) => {
  for (const value of values) {
    expect(verifyPagesManifest(signedWith({ [field]: value }), keys.pageKey)).toEqual({ ok: false, reason })
  }
})

const base64 = (text: string) => Buffer.from(text).toString('base64')
const respaced = { ...JSON.parse(signedWith({})), payload: base64(JSON.stringify(GOOD, null, 1)) }

test.for([
  [
    'the same payload with other spacing',
    JSON.stringify(respaced),
    keys.pageKey,
    /^the manifest's signature does not match$/,
  ],
  ["somebody else's signature", signedWith({}), newKeys().pageKey, /^the manifest's signature does not match$/],
  ['no signature', '{"payload":""}', keys.pageKey, /^the manifest has no payload or signature$/],
  ['null', 'null', keys.pageKey, /^the manifest has no payload or signature$/],
  ["a portal's page", '<html>', keys.pageKey, /^the manifest is unreadable: SyntaxError: /],
  [
    'a payload that is no JSON',
    JSON.stringify({ payload: base64('{'), signature: keys.sign('{') }),
    keys.pageKey,
    /^the manifest is unreadable: SyntaxError: /,
  ],
  ['anything, in a copy built without a key', signedWith({}), '', /^the manifest is unreadable: /],
] as const)('refuses %s', ([, text, key, reason]) => {
  expect(verifyPagesManifest(text, key)).toEqual({ ok: false, reason: expect.stringMatching(reason) })
})
