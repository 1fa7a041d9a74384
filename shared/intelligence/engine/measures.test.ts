/*
 * Checks the merging of client facts and the page's measurements, the latter against a clock that
 * moves only when a test sets its time. The expected figures can therefore be worked out by hand
 * from a press at 60 and a clock that starts at 100.
 */
import { expect, test } from 'vitest'
import { mergeClientFacts } from '../client-facts'
import { type LatencyReport, LatencyReporter, timingHeaders } from './latency'
import { RunMeter } from './run-meter'

// Lists are joined without duplicates. For a state key on both sides the base wins, so x stays 1,
// while an empty surface gives way to the addition.
test.each([
  [{ reads: ['a', 'b'] }, { reads: ['b', 'c'] }, { reads: ['a', 'b', 'c'] }],
  [{ reads: ['a', 'b'] }, { reads: ['b'] }, { reads: ['a', 'b'] }],
  [{ state: { x: 1 } }, { state: { x: 2, y: 3 } }, { state: { x: 1, y: 3 } }],
  [{ surface: '' }, { surface: 's', chat_input: true }, { surface: 's', chat_input: true }],
  [null, {}, undefined],
  [{}, {}, {}],
])('facts %j with %j', (base, addition, merged) => expect(mergeClientFacts(base, addition)).toEqual(merged))

function clock() {
  const state = { time: 100 }
  return { state, now: () => state.time, epoch: () => 5000 + state.time, nextPaint: (paint: () => void) => paint() }
}

test('the wait is measured once, from the first line with a mark', () => {
  const time = clock()
  const reports: LatencyReport[] = []
  const reporter = new LatencyReporter(time, 60, (report) => reports.push(report))
  const line = (at: number, mark?: string) => {
    time.state.time = at
    reporter.received(mark)
    reporter.applied()
  }
  // Nothing has been sent yet, so this mark is ignored.
  line(100, 'early')
  reporter.requestSent()
  line(200)
  line(300, 'm')
  line(400, 'n')
  // Prep is 100 − 60, wait is 300 − 100. Render is 0 because this clock paints at once.
  expect(reports).toEqual([{ latency_id: 'm', client_prep_ms: 40, client_wait_ms: 200, client_render_ms: 0 }])
})

test('a request tells when it was asked for', () => {
  // The epoch reads 5100, less 40 ms of preparation.
  expect(timingHeaders(clock(), 60)).toEqual({ 'X-Orvek-Client-Sent-At': '5060', 'X-Orvek-Client-Prep-Ms': '40' })
})

test('a meter counts lines and measures durations', () => {
  const time = clock()
  const meter = new RunMeter(time, 60)
  // An event name that every plain object inherits must still count as an ordinary other event.
  meter.count({ event: 'constructor' }, null)
  meter.count({ event: 'chunk' }, 'c')
  time.state.time = 300
  meter.settle()
  // In UTF-8 'ä' takes two bytes and 'b' one, hence 2 and 3.
  expect(meter.read('ä', 'b')).toMatchObject({
    ttftMs: 40,
    streamDurationMs: 200,
    totalEvents: 2,
    chunkEvents: 1,
    otherEvents: 1,
    accumulatedTextBytes: 2,
    totalPayloadBytes: 3,
  })
})
