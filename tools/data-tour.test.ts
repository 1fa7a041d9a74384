/*
 * These tests run the data tour as a command of its own against a shared platform and read what it
 * prints. The first compares a plain run with one under faults, the second takes the platform
 * offline.
 */
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { finished } from './command'

const platform = await sharedPlatform()

const tour = (...options: string[]) =>
  finished(['tools/run', 'tools/data-tour.ts', '--port', String(platform.port), ...options])

/** Line by line, since warnings come by another pipe, and so may stand between any two. */
const rowsIn = (output: string) => output.match(/^(?:Orders: .*| {2}Order \d.*| {2}…)$/gm)?.join('\n')

test('the tour prints the same rows with and without faults', async () => {
  // One after the other, since both edit the same row and the versions below depend on the order.
  const [plain, faulty] = [await tour(), await tour('--faults')]
  // The plain tour saves version 2 and puts the amount back as version 3, so the faulty one saves
  // version 4.
  for (const [{ ok, output }, version] of [
    [plain, 2],
    [faulty, 4],
  ] as const) {
    // The output is passed as the message, so a failed run shows what it printed.
    expect(ok, output).toBe(true)
    expect(output).toMatch(/Signed in as Ada Lindqvist.*Harbor.*Northwind.*2500 rows counted, 2500 read/s)
    expect(output).toMatch(`saved as version ${version}.`)
    expect(output).toMatch(`refused, the current version is ${version} with`)
    expect(output).toMatch(
      /Ada Lindqvist sees 110 kinds; "ber" finds Berth\.\n {2}The sample contact is valid\n.*is refused: .*name/,
    )
    expect(output).toMatch(
      /Ben Okafor sees 109 kinds; "ber" finds none.*A visitor sees 108 kinds.*That took \d requests/s,
    )
    expect(output).toMatch('received the notice {"kind":"record","op":"updated"')
  }
  expect(rowsIn(plain.output)).toMatch('Order 12500')
  expect(rowsIn(faulty.output)).toBe(rowsIn(plain.output))
  expect(plain.output).toMatch('Faults met: none.')
  expect(faulty.output).toMatch('Faults met: PGRST303, PGRST002, cut connection, 40001, 40001.')
})

test('without a platform the tour says what to start', async () => {
  await platform.goOffline()
  // The platform comes back even if the run throws, since it is shared.
  const answer = await tour().finally(platform.goOnline)
  expect(answer).toEqual({ ok: false, output: expect.stringContaining('does not answer. Start it: ./start') })
})
