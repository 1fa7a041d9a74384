/*
 * Checks the text rules of ./candidate without a page: what a candidate is called, where a long
 * name is cut, and how addresses and audiences are written.
 */
import { describe, expect, test } from 'vitest'
import { candidateAddress, candidateInitial, candidateLabel, clampName, formatAudience } from './candidate'

/**
 * Three emoji joined into one visible character of 8 UTF-16 units, which a cut by units could tear
 * apart.
 */
const FAMILY = '👨‍👩‍👧'

test.for([
  [{ handle: '@jane' }, '@jane', 'J'],
  [{}, 'Unnamed', '?'],
  [{ name: '@ ' }, '@ ', '?'],
  [{ name: `${FAMILY} Lund` }, `${FAMILY} Lund`, FAMILY],
] as const)('%o is called %s', ([given, label, initial]) => {
  const candidate = { id: '1', ...given }
  expect([candidateLabel(candidate), candidateInitial(candidate)]).toEqual([label, initial])
})

describe('a name', () => {
  const a = (count: number) => 'a'.repeat(count)
  // A blank counts only beyond 64 × 0.4 = 25.6, so one at 25 is passed over and one at 26 is
  // taken. In the last case the family starts at 62 and spans the limit, so the cut moves back to
  // 62.
  test.for<[string, string, string]>([
    ['of 64 characters stays', a(64), a(64)],
    ['is cut at its last blank', `${a(49)}, ${a(29)}`, `${a(49)}…`],
    ['is cut at a blank just behind the limit', `${a(64)} ${a(9)}`, `${a(64)}…`],
    ['is not cut at an early blank', `${a(25)} ${a(60)}`, `${a(25)} ${a(38)}…`],
    ['is cut at an early blank from 26 on', `${a(26)} ${a(60)}`, `${a(26)}…`],
    ['keeps its characters whole', a(62) + FAMILY + a(9), `${a(62)}…`],
  ])('%s', ([, name, shown]) => expect(clampName(name)).toBe(shown))
})

test('an address without a scheme is a web address', () => {
  const addressOf = (href?: string) => candidateAddress({ id: '1', href })
  expect(['example.com', 'HTTP://a.b', undefined].map(addressOf)).toEqual([
    'https://example.com',
    'HTTP://a.b',
    undefined,
  ])
})

test('an audience', () => expect([12_345, Number.NaN].map(formatAudience)).toEqual(['12.3k', '—']))
