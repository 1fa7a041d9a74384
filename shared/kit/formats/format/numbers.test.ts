/*
 * Checks the count, percent, money and byte formatters through the folder's index, mostly with
 * tables of value, options and expected text. A row reaches its callback as one array, which the
 * callback takes apart, and the title shows the value and the options. Rows that name no locale
 * expect English digits, so they rely on the display locale being unset. The one test that changes
 * it depends on the reset after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { setDisplaySettings } from '../format-time'
import {
  type BytesOptions,
  type CountOptions,
  formatBytes,
  formatCount,
  formatMoney,
  formatPercent,
  type MoneyOptions,
  type PercentOptions,
} from '.'

// The setting outlives a test: left at "de-DE", it would turn "1,234" into "1.234" in whatever
// runs next.
afterEach(() => setDisplaySettings({ locale: null }))

const style = 'compact'

// 999.5 is below 1000, so it is only rounded and gets no "k", while 999,999 carries on to "1M". A
// value rounded to 0 loses its minus, and T is the last suffix, so 5e15 stays "5000T".
test.for<[unknown, CountOptions, string]>([
  [1_234_567, {}, '1,234,567'],
  [1234.5678, {}, '1,234.568'],
  [1_234_567, { atLeast: true }, '1,234,567+'],
  [1234, { locale: 'not a locale' }, '1,234'],
  [999, { style }, '999'],
  [999.5, { style }, '1000'],
  [-0.4, { style }, '0'],
  [1000, { style }, '1k'],
  [12_345, { style }, '12.3k'],
  [123_456, { style }, '123k'],
  [999_999, { style }, '1M'],
  [-1500, { style }, '-1.5k'],
  [2.5e9, { style }, '2.5B'],
  [5e15, { style }, '5000T'],
  [1234, { style, atLeast: true }, '1.2k+'],
  [12_345, { style, decimalsBelow: 10 }, '12k'],
  ['12', {}, '—'],
  [Number.POSITIVE_INFINITY, { unknown: '?' }, '?'],
])('count %s %j', ([value, options, text]) => {
  expect(formatCount(value, options)).toBe(text)
})

// A share too small for the decimals shown reads "<1%" or "<0.01%", but with digits 1 it becomes a
// plain "0.0%". Where both options are given, maxDigits decides, and 0.125 keeps its half percent.
test.for<[unknown, PercentOptions, string]>([
  [0.5, {}, '50%'],
  [1, {}, '100%'],
  [0, {}, '0%'],
  [0.004, {}, '<1%'],
  [0.005, {}, '1%'],
  [-0.004, {}, '-<1%'],
  [0.123, { digits: 1 }, '12.3%'],
  [0.0001, { digits: 1 }, '0.0%'],
  [0.5, { digits: -3 }, '50%'],
  [0.125, { maxDigits: 3, digits: 0 }, '12.5%'],
  [0.5, { maxDigits: 2 }, '50%'],
  [0.00001, { maxDigits: 2 }, '<0.01%'],
  [0.001, { maxDigits: 0 }, '<1%'],
  [Number.NaN, {}, '—'],
])('percent %s %j', ([value, options, text]) => {
  expect(formatPercent(value, options)).toBe(text)
})

// Yen has no smaller unit, so its minor amount stays undivided. "US$" is no well-formed code, so
// two decimals are assumed and 1250 minor units become 12.50.
test.for<[unknown, MoneyOptions, string]>([
  [1234.5, { currency: ' usd' }, '$1,234.50'],
  [123_450, { currency: 'USD', unit: 'minor' }, '$1,234.50'],
  [1200, { currency: 'USD', digits: 'whole' }, '$1,200'],
  [1200.5, { currency: 'USD', digits: 'whole' }, '$1,200.50'],
  [1.5, { currency: 'USD', digits: 3 }, '$1.500'],
  [1234, { currency: 'JPY', unit: 'minor' }, '¥1,234'],
  [1_234_567, { currency: 'USD', notation: 'compact' }, '$1.2M'],
  [12.5, { currency: 'US$' }, '12.50 US$'],
  [1250, { currency: 'US$', unit: 'minor' }, '12.50 US$'],
  [null, { currency: 'USD' }, '—'],
])('money %s %j', ([value, options, text]) => {
  expect(formatMoney(value, options)).toBe(text)
})

test('plain counts and money follow the display locale; the compact count does not', () => {
  setDisplaySettings({ locale: 'de-DE' })
  const texts = [formatCount(1234.5), formatMoney(1234.5, { currency: 'EUR' }), formatCount(1234, { style })]
  // The platform sets a no-break space before the euro sign; an ordinary one would not match.
  expect(texts).toEqual(['1.234,5', '1.234,50\u00a0€', '1.2k'])
})

// The same amount reads "1.5 GB" as a label and "1.50 GB" as exact memory.
test.for<[unknown, BytesOptions, string]>([
  [1023, {}, '1023 B'],
  [1024, {}, '1.0 KB'],
  [1024, { trimZero: true }, '1 KB'],
  [10_752, {}, '11 KB'],
  [2 ** 60, {}, '1024 PB'],
  [-1, {}, '—'],
  [1, { base: 1000 }, '1 byte'],
  [1500, { base: 1000 }, '1.5 KB'],
  [999_999, { base: 1000 }, '1 MB'],
  [123_456_789, { base: 1000 }, '123 MB'],
  [0, { memory: 'label' }, '1 MB'],
  [2 ** 29, { memory: 'label' }, '512 MB'],
  [1.5 * 2 ** 30, { memory: 'label' }, '1.5 GB'],
  [12.4 * 2 ** 30, { memory: 'label' }, '12 GB'],
  [1023, { memory: 'exact' }, '1023 bytes'],
  [1536, { memory: 'exact' }, '2 KB'],
  [1_572_864, { memory: 'exact' }, '1.5 MB'],
  [2 ** 30, { memory: 'exact' }, '1 GB'],
  [1.5 * 2 ** 30, { memory: 'exact' }, '1.50 GB'],
  [2 ** 50, { memory: 'exact' }, '1024 TB'],
])('bytes %s %j', ([value, options, text]) => {
  expect(formatBytes(value, options)).toBe(text)
})
