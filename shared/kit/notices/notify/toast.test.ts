/*
 * Pins down which host method a toast call ends in, with what arguments, and which id comes back.
 * Most tests record the calls that reach a host and compare them as method, message and options.
 * The others cover nested and throwing hosts, messages of the quiet gate, the end of a promise,
 * and the console lines used when there is neither host nor page.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { QUIET_LINE } from '../../failures/quiet-answer'
import { heardConsole } from '../../testing/console'
import { recordToasts } from '../../testing/recording-host'
import { errorNoticeCount } from '../error-notice-count'
import { registerToast, toast } from '.'

beforeEach(() => {
  // The id sequence and the error count live on globalThis and outlast a test. Without this,
  // expected ids such as "quendal-loading-1" would depend on which tests ran before.
  for (const key of ['notify-state', 'error-notice-count'])
    Reflect.deleteProperty(globalThis, Symbol.for(`quendal.kit.${key}`))
})

const failure = new Error('No')
/**
 * Seven items, two more than a peek names, which gives the "+2 more" below.
 */
const items = [...'abcdefg'].map((text) => ({ text }))
const FOREVER = Number.POSITIVE_INFINITY

// Each row holds a title, the methods the host has, the call, and the one host call expected from
// it. A missing method is what forces a fallback.
test.for([
  ['a message falls back to info', ['info'], () => toast.message('Hi'), ['info', 'Hi', undefined]],
  ['guidance has its own method', ['guidance', 'warning'], () => toast.guidance('Hi'), ['guidance', 'Hi', undefined]],
  ['guidance falls back to a warning', ['warning'], () => toast.guidance('Hi'), ['warning', 'Hi', undefined]],
  [
    'guidance that is no text is an error',
    ['guidance', 'error'],
    () => toast.guidance(failure),
    ['error', failure, undefined],
  ],
  [
    'loading stays as info',
    ['info'],
    () => toast.loading('a_b'),
    ['info', 'a_b', { id: 'quendal-loading-1', duration: FOREVER }],
  ],
  [
    'a record gives the id',
    ['success'],
    () => toast.record('success', { type: 'task', id: 7 }, 'Hi'),
    ['success', 'Hi', { id: 'record:task:7' }],
  ],
  [
    'a peek names five items',
    ['info'],
    () => toast.peek({ level: 'info', title: 'Hi', subtitle: 'March', items }),
    ['info', 'Hi', { description: 'March · a, b, c, d, e +2 more' }],
  ],
  [
    'texts are cleaned, other options pass',
    ['info'],
    () => toast.info('No due_date', { remedy: 'Set a due_date', icon: 'a_b' }),
    ['info', 'No due date', { remedy: 'Set a due date', icon: 'a_b' }],
  ],
] as const)('%s', ([, methods, call, expected]) => {
  const calls = recordToasts(methods)
  call()
  expect(calls).toEqual([expected])
})

test('the newest host with the method answers, until it is taken away', () => {
  const older = recordToasts(['info', 'error'])
  const unregister = registerToast({ info: () => 41 })
  // The newer host has only info, so the error goes to the older one. An answered number such as
  // 41 wins over the caller's id, and an id of 0 is kept because only null and undefined count as
  // no id.
  expect([toast.info('One', { id: 'mine' }), toast.error('Two', { id: 0 })]).toEqual([41, 0])
  unregister()
  // A second call must change nothing; the older host still has to receive "Three".
  unregister()
  toast.info('Three')
  expect(older.map(([, message]) => message)).toEqual(['Two', 'Three'])
})

test('a host that calls the toast reaches an older one, and is free again after it threw', () => {
  const older = recordToasts()
  // While this host is inside info it is passed over, so the inner call reaches the older host
  // instead of recursing without end.
  const info = (message: unknown) => {
    toast.info(`Again ${message}`)
    throw failure
  }
  onTestFinished(registerToast({ info }))
  // The second round shows that the throw released the host: were it still marked as busy, "two"
  // would go straight to the older one and nothing would throw.
  for (const message of ['one', 'two']) expect(() => toast.info(message)).toThrow(failure)
  expect(older.map(([, message]) => message)).toEqual(['Again one', 'Again two'])
})

test('errors are counted; an answer of the quiet gate is neither shown nor counted', () => {
  const calls = recordToasts()
  // A quiet message answers the caller's own id, or else one fixed id, so callers get a usable id
  // though nothing is drawn.
  const ids = [
    toast.error(`${QUIET_LINE}.`),
    toast.error('Failed', { id: 'own', description: { status: 425 } }),
    toast.loading(QUIET_LINE),
    toast.peek({ level: 'error', title: QUIET_LINE }),
  ]
  expect([ids, calls, errorNoticeCount()]).toEqual([['quendal-quiet', 'own', 'quendal-quiet', 'quendal-quiet'], [], 0])
  toast.error('Failed')
  // A warning leaves the count alone, so it stays at 1.
  toast.warning('Careful')
  expect(errorNoticeCount()).toBe(1)
})

test.for([
  ['fulfils', () => Promise.resolve(3), ['success', '3 sent', { id: 'quendal-loading-1' }]],
  ['rejects', () => Promise.reject(failure), ['error', 'No', { id: 'quendal-loading-1' }]],
  ['is held by the quiet gate', () => Promise.reject(new Error(QUIET_LINE)), ['dismiss', 'quendal-loading-1']],
  ['has no words for its end', () => Promise.reject(null), ['dismiss', 'quendal-loading-1']],
] as const)('the loading notice of a promise goes when it %s', async ([, start, last]) => {
  // With a null reason the error words throw on reading its message; that is caught, logged to the
  // console, and the loading notice is dismissed.
  heardConsole()
  const calls = recordToasts()
  const work: Promise<number> = start()
  const answered = toast.promise(work, {
    loading: 'Sending',
    success: (count) => `${count} sent`,
    error: (reason) => (reason as Error).message,
  })
  expect(answered).toBe(work)
  // The toast attached its handlers to the promise first, so they have run by the time this wait
  // ends.
  await Promise.allSettled([work])
  // The first call is the loading notice itself.
  expect(calls.slice(1)).toEqual([last])
})

test('without a page and a host a notice is a console line, and ids count across all kinds', () => {
  const heard = heardConsole()
  const ids = [toast.error('Failed', { description: 'Too large.', remedy: 'Split it.' }), toast.loading('Wait')]
  expect(ids).toEqual(['quendal-notice-1', 'quendal-loading-2'])
  // Two notices without a host give one warning, as it is given only once. Loading falls back to
  // the info level here.
  expect(heard).toEqual({
    error: ['[quendal] Failed — Too large. Split it.'],
    warn: [expect.stringContaining('No host registered a toast')],
    info: ['[quendal] Wait'],
  })
})
