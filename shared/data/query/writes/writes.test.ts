/*
 * Runs creates, updates and archivings against a store of notes with fake time, and compares what
 * the lists show before, during and after each write. A list is written as its rows and its total:
 * in `x* a b (3)` the star marks a draft that the store has not confirmed. Writes are mostly left
 * unawaited, since the state in between is what counts; `pass` then moves the time on to the
 * answer. `asked` records the calls that reached the source, with the version that each update was
 * sent on.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { heldRow, type Placement, rowKeys } from '..'
import { note, notesWith, pass } from '../testing/notes'

// With fake timers an answer that takes 100 ms stays out until the test lets that time pass, so
// the state before it can be checked.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Two notes, whose writes take 100 ms. */
function slowNotes(fields?: Parameters<typeof notesWith>[1]) {
  const notes = notesWith(['a', 'b'], fields)
  notes.stored.lag.write = 100
  return notes
}

describe('create', () => {
  // The columns are the place of the draft, the pages loaded, whether the store refuses, and the
  // list before and after the answer. Pages hold one row here. With one page loaded the end of the
  // list is out of sight, so a draft placed there changes neither the rows nor the total. For
  // `unknown` nothing is drawn until the answer; then two pages show the first two of three rows,
  // `x a (3)`.
  test.each<[Placement, number, boolean, string, string]>([
    ['top', 2, false, 'x* a b (3)', 'x a b (3)'],
    ['top', 2, true, 'x* a b (3)', 'a b (2)'],
    ['end', 2, false, 'a b x* (3)', 'a b x (3)'],
    ['end', 2, true, 'a b x* (3)', 'a b (2)'],
    ['end', 1, false, 'a (2)', 'a (2)'],
    [null, 2, false, 'a b (2)', 'a b (2)'],
    ['unknown', 2, false, 'a b (2)', 'x a (3)'],
  ])('placed at %s of %i pages, refused: %s', async (place, pages, refuses, meanwhile, afterwards) => {
    const { stored, show, writer, entry } = slowNotes({ placeDraft: () => place })
    const [list, archive] = [await show({ size: 1 }, pages), await show({ archived: true })]
    stored.refuses = refuses
    const result = writer.create({ text: 'x' })
    // Nothing has been awaited since the call, so the draft must be drawn within `create` itself.
    expect({ list: list.shown(), archive: archive.shown() }).toEqual({ list: meanwhile, archive: '(0)' })
    await pass(100)
    expect({ list: list.shown(), ok: (await result).ok, entry: entry('x') }).toEqual({
      list: afterwards,
      ok: !refuses,
      entry: refuses ? undefined : note('x'),
    })
  })

  test('whose notice comes before its response shows the row once', async () => {
    const { show, writer, tell } = slowNotes({ trustsLiveRows: async () => true, isPlainList: () => true })
    const list = await show()
    void writer.create({ text: 'x' })
    tell({ ids: ['x'] })
    await pass(40)
    // At 40 ms the list has the stored row from the notice while the draft still waits for its
    // response, hence four. The response at 100 ms takes the draft away.
    expect(list.shown()).toBe('x x* a b (4)')
    await pass(60)
    expect(list.shown()).toBe('x a b (3)')
  })

  test("starts a list's first read again, which it had cancelled", async () => {
    const { stored, show, writer } = slowNotes()
    stored.lag.read = 50
    const list = await show()
    void writer.create({ text: 'x' })
    // The 100 ms of the write and then the full 50 ms of a read that starts after it.
    await pass(150)
    expect(list.shown()).toBe('x a b (3)')
  })
})

describe('what is done to a row that is still being added waits for it:', () => {
  async function added(fields?: Parameters<typeof slowNotes>[0]) {
    const notes = slowNotes(fields)
    const list = await notes.show()
    const creation = notes.writer.create({ text: 'x' })
    // The draft is on top of the first page as soon as `create` has been called, so its temporary
    // id can be read before any time passes.
    const draftId = list.data()?.pages[0]?.rows[0]?.id ?? ''
    return { ...notes, list, creation, draftId }
  }

  test('two edits, before and after it is there', async () => {
    const { list, writer, draftId, asked, stored } = await added({ requiresVersion: true })
    const edits = [writer.update(draftId, { text: 'one' }), writer.update(draftId, { text: 'two' })]
    expect(list.shown()).toBe('two* a b (3)')
    await pass(100)
    expect(list.shown()).toBe('two a b (3)')
    // The creation ended at 100 ms; the two edits follow one after the other and end at 200 and
    // 300 ms.
    await pass(200)
    // Whoever shows the row may still know it by the draft's id.
    edits.push(writer.update(draftId, { text: 'three' }))
    await pass(100)
    expect((await Promise.all(edits)).map(({ ok }) => ok)).toEqual([true, true, true])
    expect({ shown: list.shown(), stored: stored.rows[0]?.text }).toEqual({ shown: 'three a b (3)', stored: 'three' })
    // The draft's id appears in no call. Each update carries the version that the write before it
    // left: 1 from the creation, then 2 and 3.
    expect(asked).toEqual(['create', 'update x on 1', 'update x on 2', 'update x on 3'])
  })

  test('its removal', async () => {
    const { list, writer, draftId, asked } = await added()
    const archived = writer.archive(draftId)
    expect(list.shown()).toBe('a b (2)')
    // The creation takes the first 100 ms and the archiving, which waits for it, the second.
    await pass(200)
    expect({ shown: list.shown(), ok: (await archived).ok, asked }).toEqual({
      shown: 'a b (2)',
      ok: true,
      asked: ['create', 'archive'],
    })
  })

  test('when the row is refused, so is what was done to it', async () => {
    const notes = slowNotes()
    const list = await notes.show()
    notes.stored.refuses = true
    const creation = notes.writer.create({ text: 'x' })
    const edit = notes.writer.update(list.data()?.pages[0]?.rows[0]?.id ?? '', { text: 'one' })
    await pass(100)
    // The edit gets the refusal of the creation as its own result, and no update is sent.
    expect(await edit).toEqual(await creation)
    expect({ shown: list.shown(), asked: notes.asked }).toEqual({ shown: 'a b (2)', asked: ['create'] })
  })
})

describe('update', () => {
  test('a second quick edit waits for the version of the first, and is shown all the while', async () => {
    const { show, writer, asked, entry } = slowNotes()
    const list = await show()
    const answers = [writer.update('a', { text: 'one' }), writer.update('a', { text: 'two' })]
    // Looks at 0, 100 and 200 ms: before any answer, after the first and after the second. The
    // text `one` must not flash up in between.
    for (const ms of [0, 100, 100]) {
      await pass(ms)
      expect(list.shown()).toBe('two b (2)')
    }
    expect((await Promise.all(answers)).map(({ ok }) => ok)).toEqual([true, true])
    expect(asked).toEqual(['update a on 1', 'update a on 2'])
    expect(entry('a')).toEqual(note('a', 3, 'two'))
  })

  test("edits made on a stale row are both refused, and the other person's row is shown", async () => {
    const { stored, show, writer, asked } = slowNotes()
    const list = await show()
    // Changes the store behind the list's back: the cache still holds version 1, so both edits go
    // out on a version that is gone.
    stored.rows[0] = note('a', 2, 'theirs')
    const answers = [writer.update('a', { text: 'one' }), writer.update('a', { text: 'two' })]
    await pass(200)
    expect(await Promise.all(answers)).toEqual(Array(2).fill({ ok: false, error: 'stale' }))
    // The second edit waited for the first, yet goes out on 1 too, because a refusal leaves the
    // shared version as it was. Other calls are filtered out.
    expect(asked.filter((what) => what.startsWith('update'))).toEqual(['update a on 1', 'update a on 1'])
    expect(list.shown()).toBe('theirs b (2)')
  })

  test('a refused second edit goes back to what the first one saved', async () => {
    // The row cannot be read again after the refusal, so `one` has to come from what the first
    // edit left behind.
    const { stored, show, writer, asked } = slowNotes({ get: async () => ({ ok: false, error: 'offline' }) })
    const list = await show()
    void writer.update('a', { text: 'one' })
    // A base version of its own sends this edit without waiting, so both calls are out before any
    // time passes.
    void writer.update('a', { text: 'two' }, { baseVersion: 1 })
    expect(asked).toEqual(['update a on 1', 'update a on 1'])
    await pass(100)
    expect({ shown: list.shown(), stored: stored.rows[0]?.text }).toEqual({ shown: 'one b (2)', stored: 'one' })
  })

  // The old row in a late answer is kept off the screen after 1 second but is let through after
  // 31. The held row stays `new` in both cases.
  test.each([
    [1000, 'new b (2)'],
    [31_000, 'a b (2)'],
  ])('a read that reached the store before the update and takes %i ms', async (lag, shown) => {
    const { client, source, stored, show, writer } = slowNotes()
    const list = await show()
    void writer.update('a', { text: 'new' })
    // Puts the old row back in the store, so that the read answers as if it had got there before
    // the update.
    stored.rows[0] = note('a')
    stored.lag.read = lag
    void list.reader.refetch()
    await pass(lag)
    expect({ shown: list.shown(), cached: heldRow(client, source, 'a')?.text }).toEqual({ shown, cached: 'new' })
  })

  test('whose answer is long in coming stays on screen, whatever is read meanwhile, until it is refused', async () => {
    const { client, source, stored, show, writer, entry } = slowNotes()
    const list = await show()
    // Gives the row an entry of its own beside the list, so that both can be checked.
    await client.fetchQuery({ queryKey: rowKeys.row(source, 'a'), queryFn: () => note('a') })
    stored.lag.write = 60_000
    const answer = writer.update('a', { text: 'new' }, { baseVersion: 7 })
    void list.reader.refetch()
    await pass()
    expect(list.shown()).toBe('new b (2)')
    stored.rows[0] = note('a', 2, 'theirs')
    await client.fetchQuery({ queryKey: rowKeys.row(source, 'a'), queryFn: () => note('a', 2, 'theirs') })
    void list.reader.refetch()
    await pass()
    // The patch is drawn over whatever was read last: the entry has the other person's version 2
    // with the text `new`.
    expect({ list: list.shown(), entry: entry('a') }).toEqual({ list: 'new b (2)', entry: note('a', 2, 'new') })
    await pass(60_000)
    expect((await answer).ok).toBe(false)
    expect({ list: list.shown(), entry: entry('a') }).toEqual({ list: 'theirs b (2)', entry: note('a', 2, 'theirs') })
  })

  test('what cannot be sent is refused, and a source that throws is rolled back', async () => {
    const update = () => Promise.reject(new Error('broken'))
    const { show, writer } = slowNotes({ requiresVersion: true, create: undefined, update })
    const list = await show()
    // In turn: a row that is not cached and so has no version, a source without `create`, and an
    // `update` that rejects.
    const answers = [
      await writer.update('unheld', {}),
      await writer.create({}),
      await writer.update('a', { text: 'x' }),
    ]
    expect(answers.map((result) => !result.ok && result.error)).toEqual([
      'no version',
      'Error: This source does not create.',
      'Error: broken',
    ])
    expect(list.shown()).toBe('a b (2)')
  })
})

describe('archive', () => {
  test('and restore: the row is back at once', async () => {
    const { show, writer } = slowNotes()
    const [list, archive] = [await show(), await show({ archived: true })]
    void writer.archive('a')
    expect(list.shown()).toBe('b (1)')
    await pass(100)
    expect({ list: list.shown(), archive: archive.shown() }).toEqual({ list: 'b (1)', archive: 'a (1)' })
    void writer.restore('a')
    await pass(100)
    expect({ list: list.shown(), archive: archive.shown() }).toEqual({ list: 'a b (2)', archive: '(0)' })
  })

  test('hides no row that a colleague has brought back, once the clock was set back', async () => {
    const { stored, show, writer } = slowNotes()
    const list = await show()
    void writer.archive('a')
    await pass(1000)
    expect(list.shown()).toBe('b (1)')
    // One hour back puts the present before the moment of the archiving, so a hiding that is
    // measured by the clock alone could go on.
    vi.setSystemTime(Date.now() - 3_600_000)
    stored.archived.delete('a')
    void list.reader.refetch()
    await pass(1000)
    expect(list.shown()).toBe('a b (2)')
  })

  test('that is refused leaves no sign that the row is gone', async () => {
    const { stored, show, writer, entry } = slowNotes()
    const list = await show()
    Object.assign(stored, { refuses: true, lag: { read: 500, write: 100 } })
    void writer.archive('a')
    // While the archiving is under way the entry is null, a known absence. After the refusal it
    // must be undefined, as if nothing had been noted.
    expect(entry('a')).toBeNull()
    // First when the refusal arrives, then 500 ms later, when a read begun at that moment has
    // answered.
    for (const ms of [100, 500]) {
      await pass(ms)
      expect({ list: list.shown(), entry: entry('a') }).toEqual({ list: 'a b (2)', entry: undefined })
    }
  })
})
