import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FileErrorLedger, KEEP_SIGNATURES } from './ledger'
import { counted } from './ledger-entry'

const HOUR = 3_600_000

function setUp(content?: string, name = 'errors.json') {
  const folder = temporaryFolder()
  if (content !== undefined) writeFileSync(join(folder, 'errors.json'), content)
  const file = join(folder, name)
  const clock = new FakeClock(1000)
  const lines: string[] = []
  const start = (version = '1.0') => new FileErrorLedger(file, version, (line) => lines.push(line), clock)
  return { clock, lines, start, ledger: start(), entries: () => JSON.parse(readFileSync(file, 'utf8')).entries }
}

test('failures that differ only in ids and numbers are counted as one, across a restart', () => {
  const { ledger, clock, start, lines, entries } = setUp()
  const first = 'row 0a1b2c3d-0000-4000-8000-00000000000f failed 3 times'
  const second = 'row FFFFFFFF-0000-4000-8000-00000000000E failed 12 times'
  ledger.record({ what: 'load-failed', message: first, route: '/a', stack: 'first', context: { a: 1, b: 1 } })
  clock.jumpTo(2000)
  start('2.0').record({ what: 'load-failed', message: second, stack: 'second', context: { b: 2 } })
  expect(entries()).toEqual([
    {
      signature: 'load-failed|||row <id> failed <n> times',
      what: 'load-failed',
      message: second,
      code: null,
      route: '/a',
      stack: 'first',
      profile: null,
      context: { a: 1, b: 2 },
      appVersion: '2.0',
      count: 2,
      unsent: 2,
      firstSeen: 1000,
      lastSeen: 2000,
      sentAt: null,
      serverId: null,
    },
  ])
  expect(lines).toEqual([`company-app: load-failed: ${first}`, `company-app: load-failed: ${second}`])
})

test('another code or profile is another failure', () => {
  const { ledger, entries } = setUp()
  for (const fields of [{}, { code: '1' }, { profile: 'app-a' }])
    ledger.record({ what: 'forced', message: 'x', ...fields })
  expect(entries()).toHaveLength(3)
})

test('a full ledger drops the entry seen least recently', () => {
  const full = Array.from({ length: KEEP_SIGNATURES }, (_, n) =>
    counted(undefined, { what: 'forced', message: 'x', code: String(n) }, '1.0', n),
  )
  const { ledger, entries } = setUp(JSON.stringify({ entries: full }))
  ledger.record({ what: 'forced', message: 'x', code: '0' })
  ledger.record({ what: 'forced', message: 'x', code: 'new' })
  const codes = entries().map(({ code }: { code: string }) => code)
  expect({ count: codes.length, first: codes.slice(0, 3), last: codes.at(-1) }).toEqual({
    count: KEEP_SIGNATURES,
    first: ['new', '0', '199'],
    last: '2',
  })
})

test('what was recorded while a row was on its way is due an hour after it', () => {
  const { ledger } = setUp()
  ledger.record({ what: 'forced', message: 'x' })
  ledger.record({ what: 'forced', message: 'x' })
  ledger.markSent('forced|||x', 'row', 1, 1000)
  expect(ledger.due(1000 + HOUR - 1, HOUR)).toEqual([])
  expect(ledger.due(1000 + HOUR, HOUR)).toMatchObject([{ unsent: 1, count: 2 }])
  ledger.markSent('forced|||x', 'row', 5, 1000)
  expect(ledger.due(1000 + HOUR, HOUR)).toEqual([])
})

test.for(['{"entries": [', '{"entries": [null]}', '{"entries": [{"signature": "a"}]}'])(
  '%s gives way to a record',
  (text) => {
    expect(setUp(text).entries()).toMatchObject([{ what: 'error-ledger-unreadable' }])
  },
)

test('a record that cannot be written is one line, and tells nobody', () => {
  const { ledger, lines } = setUp('', 'errors.json/beneath-a-file')
  const listener = vi.fn()
  ledger.onChange(listener)
  ledger.record({ what: 'forced', message: 'x' })
  expect(lines).toEqual(['company-app: forced: x', expect.stringMatching(/^company-app: could not record an error: /)])
  expect(listener).not.toHaveBeenCalled()
})

test('a context that cannot be written costs only its own record', () => {
  const { ledger, entries } = setUp()
  ledger.record({ what: 'forced', message: 'bad', context: { big: 1n } })
  ledger.record({ what: 'forced', message: 'good' })
  expect(entries()).toMatchObject([{ message: 'good' }])
})

test('a flood of long failures holds nobody up, and its last is in the file a second later', async () => {
  const { ledger, clock, entries } = setUp()
  const words = Array.from({ length: 1000 }, (_, n) => String.fromCodePoint(0x4e00 + n))
  const write = vi.spyOn(JSON, 'stringify')
  onTestFinished(() => write.mockRestore())
  for (const word of words) ledger.record({ what: 'refused-frame', message: word.repeat(1_000_000 / words.length) })
  ledger.record({ what: 'refused-frame', message: 'z'.repeat(2_000_000) })
  const writes = write.mock.calls.filter(([value]) => 'entries' in value).length
  await clock.advance(1000)
  expect({ writes, last: entries()[0].message }).toEqual({ writes: 20, last: 'z'.repeat(2000) })
})
