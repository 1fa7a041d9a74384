import { copyFileSync, existsSync, mkdirSync, statSync, truncateSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import { BLOCK_BYTES, KeptReads, MAX_ANSWER_BYTES } from './kept-reads'

const ANSWER = { status: 200, headers: { 'content-type': 'application/json' }, body: '[]' }
const newReads = () => new KeptReads(join(temporaryFolder(), 'kept', 'app'))

test('the last response to a read is stored, for the person who made it alone', () => {
  const reads = newReads()
  const longest = { ...ANSWER, body: 'é'.repeat(MAX_ANSWER_BYTES) }
  reads.keep('key', ANSWER)
  reads.keep('key', { ...longest, more: true })
  expect(new KeptReads(reads.dir).kept('key')).toEqual(longest)
  expect([reads.dir, reads.file('key')].map((path) => statSync(path).mode & 0o777)).toEqual([0o700, 0o600])
})

test('a page that asks in endless ways fills no disk: what was read longest ago goes, also after a restart', () => {
  const { dir } = newReads()
  const start = () => new KeptReads(dir, 3 * (BLOCK_BYTES + 1000))
  const keptOf = (reads: KeptReads) => ['a', 'b', 'c', 'd', 'e'].filter((key) => reads.kept(key)).join('')
  const reads = start()
  for (const key of ['a', 'b', 'c', 'a', 'd']) reads.keep(key, ANSWER)
  const before = keptOf(reads)
  for (const [age, key] of ['d', 'a', 'c'].entries()) utimesSync(reads.file(key), 0, 1000 - age)
  const next = start()
  next.keep('e', ANSWER)
  expect([before, keptOf(next)]).toEqual(['acd', 'ade'])
})

test.for([
  ['a key that is no text', 7, ANSWER],
  ['no headers', 'key', { ...ANSWER, headers: null }],
  ['a status as text', 'key', { ...ANSWER, status: '200' }],
  ['a body that is no text', 'key', { ...ANSWER, body: [] }],
  ['a body that is too long', 'key', { ...ANSWER, body: 'x'.repeat(MAX_ANSWER_BYTES + 1) }],
] as const)('nothing is kept of %s', ([, key, answer]) => {
  const reads = newReads()
  reads.keep(key, answer)
  expect({ exists: existsSync(reads.dir), kept: reads.kept(key) }).toEqual({ exists: false, kept: null })
})

test('a file that was cut off, or belongs to another key, counts as none', () => {
  const reads = newReads()
  reads.keep('cut', ANSWER)
  copyFileSync(reads.file('cut'), reads.file('other'))
  truncateSync(reads.file('cut'), 30)
  expect({ cut: reads.kept('cut'), other: reads.kept('other') }).toEqual({ cut: null, other: null })
})

test('a write that fails leaves what was stored before', () => {
  const reads = newReads()
  reads.keep('key', ANSWER)
  mkdirSync(`${reads.file('key')}.writing`)
  expect(() => reads.keep('key', { ...ANSWER, body: '[1]' })).toThrow()
  expect(reads.kept('key')).toEqual(ANSWER)
})
