/*
 * Runs the row and totals hooks in a browser against a pretend port, and checks both what they
 * show and which reads they cause. Each test makes its own port and cache, so no rows or counts
 * carry over. A test holds reads by putting an open promise in state.gate, causes more work
 * meanwhile, and then resolves it. The promise has to be in place before the read starts, because
 * a read picks up the gate that it finds at that moment.
 */
import type { DataPort, DataPortRow, ListOptions, RowsEvent } from '@quendal/data/entity'
import { createQueryCache } from '@quendal/data/query'
import { failure, success } from '@quendal/data/results'
import { heardConsole } from '@quendal/kit/testing/console'
import { QueryClientProvider } from '@tanstack/react-query'
import { beforeEach, expect, test } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { type PortContext, portRowSource, useDataPortTotals, useSourceRow, useSourceRows } from '.'

beforeEach(() => void heardConsole())

const rowOf = (id: number): DataPortRow => ({ _id: String(id), _version: 1, _organization_id: 'org' })

/** Three pages of two rows. Reads wait while they are held. */
function pretendPort() {
  const listeners = new Map<string, Set<(event: RowsEvent) => void>>()
  const asked: (string | undefined)[] = []
  const state = { failsAt: '', gate: Promise.resolve() as Promise<void>, totals: 0 }
  const port: Partial<DataPort> = {
    sources: async () => success([]),
    async list(_alias: string, _options?: ListOptions, cursor?: string | null) {
      // Noted before the gate, so a test can see that a read has begun while its answer is still
      // held.
      asked.push(cursor ?? undefined)
      await state.gate
      if (cursor && cursor === state.failsAt) return failure({ code: 'door', message: 'No further.' })
      // Cursor "1" gives rows 2 and 3 and the cursor "2"; that one gives rows 4 and 5 and null,
      // which ends the list.
      const page = Number(cursor ?? 0)
      return success({
        rows: [rowOf(page * 2), rowOf(page * 2 + 1)],
        total: 6,
        cursor: page < 2 ? String(page + 1) : null,
      })
    },
    get: async () => success(null),
    async aggregate(alias) {
      // Counted before the gate as well: state.totals tells how many reads have begun, and
      // groupsTotal which of them an answer came from.
      const groupsTotal = alias === 'orders' ? ++state.totals : 0
      await state.gate
      return success({ groups: [], truncated: false, groupsTotal })
    },
  }
  const context: PortContext = {
    port: port as DataPort,
    portKey: [crypto.randomUUID()],
    events: {
      on(name, listener) {
        const heard = listeners.get(name) ?? new Set()
        listeners.set(name, heard.add(listener))
        return () => void heard.delete(listener)
      },
    },
  }
  return {
    asked,
    state,
    context,
    tell: (name: string) => {
      for (const listener of listeners.get(name) ?? []) listener({ ids: null })
    },
  }
}

test.for([
  ['', 6],
  ['2', 4],
] as const)(
  'a page asked for while the list is read again comes after that (page "%s" fails)',
  async ([failsAt, count]) => {
    const { context, state, asked } = pretendPort()
    const cache = createQueryCache()
    const source = portRowSource(cache, context, 'orders')
    const { result } = await renderHook(() => useSourceRows(cache, source, {}))
    await expect.poll(() => result.current.rows.length).toBe(2)
    result.current.loadMore()
    await expect.poll(() => result.current.rows.length).toBe(4)

    state.failsAt = failsAt
    // The gate closes before the refresh, so its first page is still being read when loadMore is
    // called.
    const { promise, resolve } = Promise.withResolvers<void>()
    state.gate = promise
    void result.current.refresh()
    // Two reads filled the list, so the third is the first page of the refresh.
    await expect.poll(() => asked.length).toBe(3)
    result.current.loadMore()
    resolve()
    await expect.poll(() => asked.at(-1)).toBe('2')
    // Both pages of the refresh arrive either way, which makes 4 rows; page "2" adds 2 more unless
    // it fails.
    await expect.poll(() => [result.current.rows.length, result.current.loadingMore]).toEqual([count, false])
    // Neither it nor the list is asked for again.
    await new Promise((after) => setTimeout(after, 50))
    // The first two are the original load, the next two the refresh, and "2" comes last although
    // it was asked for during the refresh.
    expect(asked).toEqual([undefined, '1', undefined, '1', '2'])
    expect(result.current.error?.message).toBe(failsAt ? 'No further.' : undefined)
  },
)

test('a listed row stands in for one that is still read', async () => {
  const { context } = pretendPort()
  const cache = createQueryCache()
  const source = portRowSource(cache, context, 'orders')
  const list = await renderHook(() => useSourceRows(cache, source, {}))
  await expect.poll(() => list.result.current.rows.length).toBe(2)
  // Every render is kept, because the listed row shows only until the read answers null.
  const seen: unknown[] = []
  const { result } = await renderHook(() => {
    const row = useSourceRow(cache, source, '1')
    seen.push([row.data?._id, row.updatedAt])
    return row
  })
  await expect.poll(() => result.current.data).toBeNull()
  // The listed row is there from the first render, and its updatedAt of 0 marks it as not read
  // yet.
  expect(seen[0]).toEqual(['1', 0])
})

test.for([
  ['unreachable', '1'],
  ['door', undefined],
] as const)('a listed row stands in for one whose read fails as "%s": %s', async ([code, shown]) => {
  const { context } = pretendPort()
  const cache = createQueryCache()
  // Without a delay, any retries are over before the poll below gives up.
  cache.setDefaultOptions({ queries: { retryDelay: 0 } })
  const source = portRowSource(cache, context, 'orders')
  const list = await renderHook(() => useSourceRows(cache, source, {}))
  await expect.poll(() => list.result.current.rows.length).toBe(2)
  context.port.get = async () => failure({ code, message: 'Not now.' })
  const { result } = await renderHook(() => useSourceRow(cache, source, '1'))
  await expect.poll(() => result.current.error?.code).toBe(code)
  // An unreachable port leaves the listed row on show, while a refusal by the port takes it away.
  expect(result.current.data?._id).toBe(shown)
})

test("totals are asked for again when the source's rows change, and for no other's", async () => {
  const { context, state, tell } = pretendPort()
  const cache = createQueryCache()
  const { result } = await renderHook(() => useDataPortTotals('orders', { measures: [{ op: 'count' }] }, context), {
    wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
  })
  await expect.poll(() => result.current.data?.groupsTotal).toBe(1)
  tell('rows:orders')
  await expect.poll(() => result.current.data?.groupsTotal).toBe(2)
  tell('rows:clients')
  // A poll would pass at once here, so the wait gives an unwanted read time to show itself.
  await new Promise((after) => setTimeout(after, 50))
  expect(state.totals).toBe(2)

  const { promise, resolve } = Promise.withResolvers<void>()
  // The first change starts read 3, which is held. The other two arrive during it and start
  // nothing, so the count stays at 3.
  state.gate = promise
  // The second change comes while the totals after the first are read, and the third right behind it.
  for (const change of ['first', 'second', 'third']) {
    tell('rows:orders')
    await expect.poll(() => state.totals, { message: change }).toBe(3)
  }
  resolve()
  await expect.poll(() => result.current.data?.groupsTotal).toBe(4)
  await new Promise((after) => setTimeout(after, 50))
  // Both late changes share one further read: 4 in all, not 5.
  expect(state.totals).toBe(4)
})
