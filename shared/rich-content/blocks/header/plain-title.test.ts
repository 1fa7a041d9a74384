/*
 * Checks which titles count as plain, by a table that sets near misses side by side, such as "1.
 * Begin", which is a list marker, and "1.5 litres", which isn't.
 */
import { expect, test } from 'vitest'
import { isPlainTitle, isPlainTitleText } from './plain-title'

test.for([
  ['Ledger & notes — 50% done (v2)', true],
  ['Plan: the rest', true],
  ['Café “Été” 👩🏽‍🍳', true],
  ['a'.repeat(2000), true],
  ['a'.repeat(2001), false],
  ['', false],
  [' padded', false],
  ['Meet at 10:30', false],
  ['See https://harbor.example', false],
  ['Fish &amp; chips', false],
  ['ada@northwind.example', false],
  ['- item', false],
  ['-5 degrees', true],
  ['1. Begin', false],
  ['1.5 litres', true],
  ['-- so', false],
  ['www.harbor.example', false],
  ['awww. Sweet', true],
  ['**bold**', false],
  ['two\nlines', false],
] as const)('%j is plain: %s', ([title, isPlain]) => {
  expect(isPlainTitleText(title)).toBe(isPlain)
})

test('one dollar sign is a price, two may be a formula', () => {
  // A lone dollar sign is dropped before the check, as splitting on it gives two parts; "$x$ and
  // y" gives three and isn't plain.
  expect(['From $5 a day', '$x$ and y'].map(isPlainTitle)).toEqual([true, false])
  expect(isPlainTitleText('From $5 a day')).toBe(false)
})
