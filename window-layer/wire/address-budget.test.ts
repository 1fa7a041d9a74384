/*
 * Holds the budget to its limits, passing the time as a number so that no test waits.
 */
import { expect, test } from 'vitest'
import { AddressBudget } from './address-budget'

const web = (letters: number) => 'https://a/'.padEnd(letters, 'x')
const data = (letters: number) => 'data:,'.padEnd(letters, 'x')

test('an address may be as long as in other browsers, and one that is a file much longer', () => {
  const takes = (address: string) => new AddressBudget().takes(address, 0)
  expect([web(2e6), web(2e6 + 1), data(6e7), data(7e7)].map(takes)).toEqual([true, false, true, false])
})

test('after some 30 million letters no more is taken for ten seconds', () => {
  const budget = new AddressBudget()
  expect(budget.takes(data(4e7), 0)).toBe(true)
  // The 40 million letters overran the limit of 32 million; at 10_000 the count still stands,
  // since only a longer gap clears it.
  expect([0, 10_000, 10_001].map((now) => budget.takes(web(20), now))).toEqual([false, false, true])
})
