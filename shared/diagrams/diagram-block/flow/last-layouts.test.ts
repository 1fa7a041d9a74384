/*
 * Checks which layouts are remembered by recording the names whose layout function really runs.
 */
import { expect, test } from 'vitest'
import { knownLayout } from './last-layouts'

test('the same diagram is arranged once, unless many others were opened since, or it failed', async () => {
  const runs: string[] = []
  const open = (name: string) =>
    knownLayout([name], async () => {
      runs.push(name)
      return { places: {} }
    })
  await expect(knownLayout(['a'], () => Promise.reject(new Error('no')))).rejects.toThrow('no')
  for (const name of ['a', 'b', 'a']) await open(name)
  // After a, b, a the order of use is b, a. Eleven more make thirteen, one above the limit of
  // twelve, so b is dropped and a stays.
  for (let other = 0; other < 11; other += 1) await open(`${other}`)
  runs.length = 0
  for (const name of ['a', 'b']) await open(name)
  expect(runs).toEqual(['b'])
})
