/*
 * Pins the texts of the four duration styles in one table of length, options and expected text,
 * with the variant for seconds apart. Many rows sit right at a limit where rounding or a change of
 * unit decides the text. Rows without a `style` test the clock, which shows a missing length as
 * 0:00 where compact shows a dash.
 */
import { expect, test } from 'vitest'
import { type DurationOptions, formatDuration, formatDurationSeconds } from '.'

/**
 * Compact picks its form by the unrounded length, so 59_600 stays among the seconds and reads
 * "60s".
 */
const compact = { style: 'compact' } as const
/**
 * Coarse rounds to whole minutes first: 30_000 is 0.5 and becomes 1, while 29_999 becomes 0 and
 * reads "< 1 min".
 */
const coarse = { style: 'coarse' } as const
const long = { style: 'long' } as const

test.for<[unknown, DurationOptions, string]>([
  [65_999, {}, '1:05'],
  [3_725_000, {}, '1:02:05'],
  [3_725_000, { padded: true }, '01:02:05'],
  [65_000, { padded: true }, '01:05'],
  [300_000, { granularity: 'minute', padded: true }, '0:05'],
  [330_000, { granularity: 'minute' }, '0:05:30'],
  [-5000, { fallback: '?' }, '0:00'],
  [-5000, { signed: true }, '-0:05'],
  [null, {}, '0:00'],
  [null, compact, '—'],
  [-5000, compact, '—'],
  [850, compact, '850ms'],
  [4250, compact, '4.3s'],
  [4250, { ...compact, round: 'down' }, '4.2s'],
  [5000, compact, '5s'],
  [12_400, compact, '12s'],
  [59_600, compact, '60s'],
  [185_000, compact, '3m 05s'],
  [3_720_000, compact, '1h 02m'],
  [180_000_000, compact, '50h 00m'],
  [12.34, { ...compact, precision: 'fine' }, '12.3ms'],
  [1500, { ...compact, precision: 'fine' }, '1.50s'],
  [185_000, { ...compact, precision: 'fine' }, '3m 05s'],
  [29_999, coarse, '< 1 min'],
  [30_000, coarse, '1 min'],
  [7_500_000, coarse, '2h 5m'],
  [273_600_000, coarse, '3d 4h'],
  [172_800_000, coarse, '2d'],
  [999, long, 'less than a second'],
  [999, { ...long, abbreviate: true }, '< 1 sec'],
  [7_199_000, long, '1 hour'],
  [3_570_000, { ...long, round: 'nearest' }, '1 hour'],
  [45_500, { ...long, parts: 2 }, '45 seconds'],
  [7_540_000, { ...long, parts: 2 }, '2 hours 5 minutes'],
  [7_199_000, { ...long, parts: 2, round: 'nearest' }, '2 hours'],
  [90_000, { ...long, parts: 2, abbreviate: true }, '1 min 30 sec'],
  [180_000_000, { ...long, parts: 2, abbreviate: true }, '2 days 2 hr'],
  [91_800_000, { ...long, parts: 2 }, '1 day 1 hour'],
])('%s %j', ([ms, options, text]) => {
  expect(formatDuration(ms, options)).toBe(text)
})

test('seconds', () => {
  // Null has to be caught before the multiplication: null times 1000 is 0, which would read "0ms".
  expect([65, null].map((seconds) => formatDurationSeconds(seconds, compact))).toEqual(['1m 05s', '—'])
})
