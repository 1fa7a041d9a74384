/*
 * Gives tests an in-memory store of notes with a source, a writer and a live feed on top of the
 * real cache. Requests pass through `read` or `write`, which log them in `asked` and answer after
 * the set lag. Tests change `stored` directly to play another user, and call `tell` to send the
 * notice, since the store sends none by itself. `show` puts a list on screen and then empties the
 * log, so that it holds only what follows.
 */
import { InfiniteQueryObserver } from '@tanstack/react-query'
import { onTestFinished, vi } from 'vitest'
import {
  createQueryCache,
  joinLive,
  type LiveEvent,
  type RowPages,
  type RowSource,
  rowKeys,
  rowWriterOf,
  unwrapResult,
} from '..'

export type Note = {
  readonly id: string
  readonly version?: number
  readonly text?: string
  readonly _pending?: boolean
}
/**
 * `list` ignores `name`; it only makes for a separate cache key.
 */
type Params = { readonly size?: number; readonly archived?: boolean; readonly name?: string }
export type NoteSource = RowSource<Note, Params, string>

export const note = (id: string, version = 1, text = id): Note => ({ id, version, text })
export const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

/**
 * A store of notes, newest first, behind the real engine and cache. It needs a fake clock: a request is worked on
 * when it is sent, and its response takes as long as `lag` says.
 */
export function notesWith(ids: readonly string[], fields: Partial<NoteSource> = {}) {
  const client = createQueryCache()
  // Archived rows stay in `rows` and are only marked by id, so a restored one is back in its old
  // place.
  const stored = {
    rows: ids.map((id) => note(id)),
    archived: new Set<string>(),
    lag: { read: 0, write: 0 },
    refuses: false,
  }
  const asked: string[] = []
  const feeds = new Set<(event: LiveEvent) => void>()

  // Without a lag no timer is involved, so a request can be awaited while the clock stands still.
  // With one, somebody must call `pass`.
  const after = <Answer>(ms: number, result: Answer) =>
    ms === 0 ? Promise.resolve(result) : new Promise<Answer>((resolve) => setTimeout(resolve, ms, result))
  // `data` was worked out by the caller already, so a delayed response shows the store as it was
  // when the request was sent.
  function read<Data>(what: string, data: Data) {
    asked.push(what)
    return after(stored.lag.read, { ok: true, data } as const)
  }
  function write<Data>(what: string, work: () => Data | 'stale') {
    asked.push(what)
    // A refusing store skips the work, so its rows stay as they were.
    const data = stored.refuses ? 'stale' : work()
    return after(
      stored.lag.write,
      data === 'stale' ? ({ ok: false, error: 'stale' } as const) : ({ ok: true, data } as const),
    )
  }

  const source: NoteSource = {
    key: ['notes'],
    id: (row) => row.id,
    version: (row) => row.version,
    refusals: { unknownVersion: () => 'no version', fromThrown: String, retryable: () => false },
    isArchiveList: ({ archived }) => archived === true,
    list({ size = 50, archived = false }, cursor) {
      const rows = stored.rows.filter(({ id }) => stored.archived.has(id) === archived)
      // The cursor is an offset as text. With five rows and size 2, null gives rows 0 and 1 and
      // the cursor '2'; '4' gives the last row and null, as 6 is not below 5.
      const [from, to] = [Number(cursor ?? 0), Number(cursor ?? 0) + size]
      const page = { rows: rows.slice(from, to), total: rows.length, cursor: to < rows.length ? String(to) : null }
      return read(archived ? 'archive list' : `list ${from}`, page)
    },
    get: (id) => read(`get ${id}`, stored.rows.find((row) => row.id === id && !stored.archived.has(id)) ?? null),
    create: ({ text }) =>
      write('create', () => {
        // The text serves as the id too, so tests should create notes with distinct texts.
        stored.rows.unshift(note(String(text)))
        return note(String(text))
      }),
    update: (id, patch, base) =>
      write(`update ${id} on ${base}`, () => {
        const held = stored.rows.find((row) => row.id === id)
        // An edit must name the stored version: base 1 on version 1 saves version 2, while a
        // missing or older base is refused as 'stale'.
        if (!held || !base || held.version !== base) return 'stale'
        const saved = { ...held, ...patch, version: base + 1 }
        stored.rows = stored.rows.map((row) => (row === held ? saved : row))
        return saved
      }),
    archive: (id) => write('archive', () => stored.archived.add(id)),
    restore: (id) => write('restore', () => stored.archived.delete(id)),
    subscribe(handler) {
      feeds.add(handler)
      return () => feeds.delete(handler)
    },
    ...fields,
  }

  /** A list on screen with so many pages. Unless reads lag, it is there when this returns, and `asked` is empty. */
  async function show(params: Params = {}, pages = 1) {
    const queryKey = rowKeys.rows(source, params)
    const reader = new InfiniteQueryObserver(client, {
      queryKey,
      queryFn: async ({ pageParam }) => unwrapResult(await source.list(params, pageParam)),
      initialPageParam: null as string | null,
      getNextPageParam: ({ cursor }) => cursor,
      staleTime: Number.POSITIVE_INFINITY,
    })
    const hide = reader.subscribe(() => {})
    const leave = joinLive(client, source)
    await pass()
    // The first page is there already, so three pages take two more calls.
    for (let held = 1; held < pages; held++) await reader.fetchNextPage()
    // Emptied in place, because the tests hold this same array.
    asked.length = 0
    const data = () => client.getQueryData<RowPages<Note>>(queryKey)
    /** `a b* (2)`: the texts, drafts starred, and the total that is shown. */
    function shown() {
      const texts = data()?.pages.flatMap(({ rows }) =>
        rows.map(({ text, _pending }) => (_pending ? `${text}*` : text)),
      )
      return texts && [...texts, `(${data()?.pages[0]?.total})`].join(' ')
    }
    return { reader, data, shown, hide, leave }
  }

  onTestFinished(() => client.clear())
  return {
    client,
    source,
    stored,
    asked,
    feeds,
    show,
    writer: rowWriterOf(client, source),
    entry: (id: string) => client.getQueryData(rowKeys.row(source, id)),
    tell(event: LiveEvent) {
      for (const handler of feeds) handler(event)
    },
  }
}
