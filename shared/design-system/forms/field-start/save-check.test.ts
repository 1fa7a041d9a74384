/*
 * Runs the save decision first as a plain table, then through `saveFromStart` with a stubbed
 * `write`. The notices are recorded, not drawn: a test presses a button by calling `onClick` in
 * the options of the latest toast, which is why the recording starts before the save.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { expect, test, vi } from 'vitest'
import { decideSave, type FieldDecision, type SaveCheck, saveFromStart, shownValue } from '.'

// In the second row both sides moved to the same value, so there is nothing to save and nothing to
// ask. `undefined` and `null` count as equal, and objects compare by their JSON.
test.for<[Parameters<typeof decideSave<unknown>>[0], FieldDecision<unknown>]>([
  [{ started: 'a', current: 'a', mine: 'a' }, { kind: 'unchanged' }],
  [{ started: 'a', current: 'b', mine: 'b' }, { kind: 'unchanged' }],
  [{ started: 'a', current: 'a', mine: 'b' }, { kind: 'save' }],
  [{ started: undefined, current: null, mine: 'b' }, { kind: 'save' }],
  [{ started: { n: 1 }, current: { n: 1 }, mine: { n: 2 } }, { kind: 'save' }],
  [
    { started: 'a', current: 'c', mine: 'b' },
    { kind: 'newer', newer: 'c' },
  ],
])('%o is decided as %o', ([values, decision]) => {
  expect(decideSave<unknown>(values)).toEqual(decision)
})

test('a shown value has at most 80 characters, all of them whole', () => {
  expect([shownValue('x'.repeat(80)), shownValue(null), shownValue([1])]).toEqual(['x'.repeat(80), '', '[1]'])
  // These are 80 characters to the eye but 82 UTF-16 units, so the text is cut. The ellipsis takes
  // one of the 80 units, and the 79th would be half an emoji, so that emoji goes as a whole.
  expect(shownValue(`${'x'.repeat(78)}😀😀`)).toBe(`${'x'.repeat(78)}…`)
})

/** The buttons of the latest notice. */
type Offer = { action?: { onClick(): Promise<void> }; cancel?: { onClick(): void }; description?: string }

/**
 * A recorded toast is its kind, its title and its options, hence index 2.
 */
const latestOffer = (toasts: unknown[][]): Offer => (toasts.at(-1)?.[2] ?? {}) as Offer

const check = (more: Partial<SaveCheck<string>>): SaveCheck<string> => ({
  id: 'name',
  started: 'a',
  current: 'a',
  mine: 'b',
  write: vi.fn(),
  ...more,
})

test('a save asks what is stored, and offers a choice when that is newer', async () => {
  const toasts = recordToasts()
  const [write, takeNewer] = [vi.fn(), vi.fn()]
  // The screen still holds the start, `a`, so only this read can turn the save into an offer.
  const saving = check({ write, takeNewer, readNow: async () => 'c' })
  expect([await saveFromStart(saving), write.mock.calls]).toEqual(['offered', []])
  const offer = latestOffer(toasts)
  expect(offer.description).toBe('Newer: “c” · Yours: “b”')
  offer.cancel?.onClick()
  await offer.action?.onClick()
  expect([takeNewer.mock.calls, write.mock.calls]).toEqual([[['c']], [['b', true]]])
})

test('a read that fails does not stop the save', async () => {
  const heard = heardConsole()
  // The decision made from the screen's value stands when the read rejects, and the error is
  // logged once.
  const saving = check({ readNow: () => Promise.reject(new Error('Offline.')) })
  expect([await saveFromStart(saving), heard.error.length]).toEqual(['saved', 1])
})

test.for([
  ['It is locked.', 'It is locked. Yours: “b”'],
  ['', 'Something went wrong. Try again. Yours: “b”'],
])('what could not be kept (%s) is offered again, with the reason', async ([reason, description]) => {
  heardConsole()
  const toasts = recordToasts()
  // Only the first write fails, so the second press goes through.
  const write = vi.fn().mockRejectedValueOnce(new Error(reason))
  await saveFromStart(check({ current: 'c', write }))
  await latestOffer(toasts).action?.onClick()
  expect(toasts.at(-1)).toMatchObject(['error', 'Not saved', { id: 'field-newer:name', description }])
  await latestOffer(toasts).action?.onClick()
  expect(write).toHaveBeenCalledTimes(2)
})

test('"Keep mine" in a notice that has stood for long replaces no value but the one that it names', async () => {
  const toasts = recordToasts()
  const write = vi.fn()
  // The first read gives `c`, later ones `d`. "Keep mine" then starts from `c`, finds `d` and asks
  // anew; the second press starts from `d`, finds it unchanged and writes.
  const readNow = vi.fn(async () => 'd').mockResolvedValueOnce('c')
  await saveFromStart(check({ write, readNow }))
  await latestOffer(toasts).action?.onClick()
  expect([latestOffer(toasts).description, write.mock.calls]).toEqual(['Newer: “d” · Yours: “b”', []])
  await latestOffer(toasts).action?.onClick()
  expect(write.mock.calls).toEqual([['b', true]])
})
