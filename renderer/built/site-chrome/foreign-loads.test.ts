import { expect, test } from 'vitest'
import { compilePageFile } from '../../../tools/build/page-files'
import { pageTellsPerson } from './foreign-loads'

const viewer = { k: 'hook', n: 'viewer' }

test.for<[what: string, part: object, tells: boolean]>([
  ['whether somebody is signed in', { k: 'mem', o: viewer, p: 'signedIn' }, false],
  ['who that is', { k: 'mem', o: viewer, p: 'email' }, true],
  ['the same by another way', { i: { k: 'lit', v: 'email' }, k: 'idx', o: viewer, p: 'signedIn' }, true],
  ['both', [{ k: 'mem', o: viewer, p: 'signedIn' }, viewer], true],
  ['what they have sent', { k: 'hook', n: 'mine' }, true],
  ['the name of the company', { k: 'mem', o: { k: 'hook', n: 'company' }, p: 'name' }, false],
  ['the menu of the account', { t: 'prim', name: 'AccountMenu' }, false],
  ['the numbers', { t: 'prim', name: 'KpiBoard' }, true],
])('a file with %s tells of the person: %s', ([, part, tells]) => expect(pageTellsPerson({ main: part })).toBe(tells))

test('the header with which companies begin tells nothing', () => {
  expect(pageTellsPerson(compilePageFile('renderer/built/templates/header.tsx'))).toBe(false)
})
