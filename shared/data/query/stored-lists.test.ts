/*
 * Checks which pages of a cached list are read again for a host that stores reads, after own
 * writes and after changes made elsewhere. Each test shows five notes through the real cache,
 * makes a change, then runs the callbacks that the host was handed and compares the requests that
 * reach the store. The clock is fake, so delayed work runs only when a test moves time on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type ReadForHost, setStoringHost } from './storing-host'
import { note, notesWith, pass } from './testing/notes'

type Notes = ReturnType<typeof notesWith>

beforeEach(() => void vi.useFakeTimers())
// The host sits in a global slot, so without this it would stay for the next test.
afterEach(() => {
  vi.useRealTimers()
  setStoringHost(undefined)
})

/** Five notes in pages of two, and a host that reads again when it is told to. */
async function hosted() {
  const notes = notesWith(['a', 'b', 'c', 'd', 'e'])
  const told = new Map<string, ReadForHost>()
  setStoringHost({ listsEdited: (key, readAgain) => void told.set(key, readAgain), mayShowOld: () => false })
  const list = await notes.show({ size: 2 }, 3)
  async function readAgain({ isOnline = true } = {}) {
    notes.asked.length = 0
    for (const read of told.values()) await read(() => isOnline)
    // A copy, because the next call empties the same array.
    return [...notes.asked]
  }
  return { ...notes, list, readAgain }
}

function changedElsewhere({ stored, tell }: Notes) {
  stored.rows = stored.rows.map((row) => (row.id === 'd' ? note('d', 2, 'D') : row))
  tell({ ids: ['d'] })
}

// The pages start at 0, 2 and 4, so an edit of c asks for 'list 2' alone. Without c four rows are
// left: 'list 0' leads on to 'list 2', which has no cursor, and the reading ends there.
test.each<[string, (notes: Notes) => unknown, string, readonly string[]]>([
  ['a changed row', ({ writer }) => writer.update('c', { text: 'C' }), 'a b C d e (5)', ['list 2']],
  ['a row that somebody else has changed', changedElsewhere, 'a b c D e (5)', ['list 2']],
  [
    'rows of two pages',
    ({ writer }) => Promise.all([writer.update('a', { text: 'A' }), writer.update('e', { text: 'E' })]),
    'A b c d E (5)',
    ['list 0', 'list 4'],
  ],
  // The first page has the count.
  ['an archived row', ({ writer }) => writer.archive('c'), 'a b d e (4)', ['list 0', 'list 2']],
  ['a new row', ({ writer }) => writer.create({ text: 'x' }), 'x a b c d e (6)', ['list 0']],
])(
  'for a host that stores reads, the pages with %s are read again, which nobody sees',
  async (_what, change, shown, reads) => {
    const notes = await hosted()
    await change(notes)
    await pass(100)
    // The reads finish before `shown` is taken, so a visible effect of theirs would fail the test.
    expect({ asked: await notes.readAgain(), shown: notes.list.shown() }).toEqual({ asked: reads, shown })
  },
)

test('what the network has given is read once, and anything else again', async () => {
  const { writer, readAgain } = await hosted()
  await writer.update('c', { text: 'C' })
  expect(await readAgain({ isOnline: false })).toEqual(['list 2'])
  expect(await readAgain()).toEqual(['list 2'])
  await writer.update('e', { text: 'E' })
  expect(await readAgain()).toEqual(['list 4'])
})

test('a row that was being archived while its list was read is missing from the next read', async () => {
  const { stored, writer, readAgain } = await hosted()
  await writer.update('a', { text: 'A' })
  // Set only after the update: with a lag, awaiting a write before the clock moves would hang.
  stored.lag.write = 100
  const archived = writer.archive('c')
  await readAgain()
  await pass(100)
  await archived
  expect(await readAgain()).toEqual(['list 0', 'list 2'])
})

test('a list that nobody shows any more is read again too, as long as the cache has it', async () => {
  const { list, writer, readAgain } = await hosted()
  // Without an observer, the invalidation in `restoreRow` does not refetch the list by itself.
  list.hide()
  await writer.restore('a')
  expect(await readAgain()).toEqual(['list 0', 'list 2', 'list 4'])
})
