import { expect, test } from 'vitest'
import { findSecretShapes, findTokenPath, isTokenKey } from './find-secrets'

const JWT = 'eyJhbGciOi.eyJzdWIiOi.c2lnbmF0dXJl'

test.for([
  ['Authorization: Bearer abcdefgh12345678', 'bearer'],
  ['basic dXNlcjpwYXNzd29yZA==', 'bearer'],
  ['The Basic 12-month plan, a basic misunderstanding', ''],
  [JWT, 'jwt'],
  ['sk-abcdefgh', 'key'],
  ['task-abcdefgh', ''],
  ['ghp_abcdefghij', 'key'],
  ['AKIAABCDEFGHIJKLMNOP', 'key'],
  ['postgres://ada:secret@host/db', 'credentials'],
  ['https://example.com/a:b@c', ''],
  ['0123456789abcdef0123456789abcdef', 'hex'],
  ['0'.repeat(40), ''],
  [`${'a1'.repeat(20)}==`, 'hex run'],
  [`${'x1'.repeat(20)}`, 'run'],
  ['x1'.repeat(19), ''],
  ['An ordinary sentence about 12 orders.', ''],
] as const)('%s', ([text, shapes]) => {
  expect(
    findSecretShapes(text)
      .map(({ shape }) => shape)
      .join(' '),
  ).toBe(shapes)
})

test('a shape says where it stands, and long runs can be let pass', () => {
  expect(findSecretShapes('my sk-abcdefgh.', { shapes: ['key'] })).toEqual([{ from: 3, to: 14, shape: 'key' }])
  expect(findSecretShapes('x1'.repeat(20), { longRun: 0 })).toEqual([])
})

test.for([
  [['a', { b: [`see ${JWT}`] }], 'args[1].b[0]'],
  [{ Access_Token: 1 }, 'args.Access_Token'],
  [{ token: 'a word', day: '2026-03-05' }, undefined],
])('%j holds a credential at %s', ([value, path]) => expect(findTokenPath(value, 'args')).toBe(path))

test('keys that name a credential', () => {
  const keys = ['refreshToken', 'provider-refresh-token', 'apikey', 'service_role_key', 'authorization']
  expect(keys.every(isTokenKey)).toBe(true)
  expect(['token', 'key', 'bearer of news', 'author'].some(isTokenKey)).toBe(false)
})
