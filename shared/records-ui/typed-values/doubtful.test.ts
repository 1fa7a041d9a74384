import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
import { expect, test } from 'vitest'
import { answerNumberReader, doubtfulDate, doubtfulNumber, readDateColumn } from '.'

test.for([
  ['de-DE', ['12', '1.250'], '“1.250” is read as 1250, not as 1,25.'],
  ['de-DE', ['890,50', '1.250', '0.5'], '“1.250” is read as 1250, not as 1,25.'],
  ['de-DE', ['1,255'], '“1,255” is read as 1255, not as 1,255.'],
  ['en-GB', ['1.255'], '“1.255” is read as 1.255, not as 1255.'],
  ['en-GB', ['1,250', '2,300'], undefined],
  ['en-GB', ['12', '0.125'], undefined],
] as const)('on a computer in %s, of %j is said: %s', ([language, texts, sentence]) => {
  onComputerIn(language)
  expect(doubtfulNumber(texts, answerNumberReader(texts))).toBe(sentence)
})

test('a count that the columns beside it turn into less is told on an English computer, too', () => {
  onComputerIn('en-GB')
  const rows = [{ Rooms: '12,14', Seats: '1,200' }]
  expect(doubtfulNumber(['1,200'], answerNumberReader(['1,200'], rows))).toBe('“1,200” is read as 1.2, not as 1200.')
})

test.for([
  ['en-GB', ['31/12/2026', '3/4/2026'], '“3/4/2026” is read as Apr 3, 2026.'],
  ['en-US', ['3/4/2026'], '“3/4/2026” is read as Mar 4, 2026.'],
  ['en-US', ['4/4/2026', '2026-03-04', '12/31/2026'], undefined],
] as const)('on a computer in %s, of %j is said: %s', ([language, texts, sentence]) => {
  onComputerIn(language)
  expect(doubtfulDate(readDateColumn(texts))).toBe(sentence)
})
