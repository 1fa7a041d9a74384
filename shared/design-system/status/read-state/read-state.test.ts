/*
 * Checks how the loose answers of query libraries become one read state: which signs mean failed
 * or loading, when data counts as held, and which retry is used.
 */
import { expect, test } from 'vitest'
import { type QueryLike, readStatus, toReadState } from './read-state'

// A failure outranks loading. An error of 0 is a failure, since only null, undefined, false and an
// empty text mean none.
test.for<[QueryLike, string]>([
  [{}, 'ready'],
  [{ status: 'success', error: null }, 'ready'],
  [{ error: '', status: 'pending' }, 'loading'],
  [{ error: false, isLoading: true }, 'loading'],
  [{ status: 'idle' }, 'loading'],
  [{ status: 'failed' }, 'error'],
  [{ isLoading: true, error: 0 }, 'error'],
  [{ isError: true }, 'error'],
])('%j is %s', ([query, status]) => expect(readStatus(query)).toBe(status))

// An empty list counts as data only with an update time above 0, and a given hasData outweighs the
// rows themselves.
test.for<[QueryLike, boolean]>([
  [{ data: [] }, false],
  [{ data: [], dataUpdatedAt: 5 }, true],
  [{ data: [], dataUpdatedAt: 0 }, false],
  [{ data: 0 }, true],
  [{ data: [1], hasData: false }, false],
])('%j holds data: %s', ([query, hasData]) => expect(toReadState(query).hasData).toBe(hasData))

test('the retry is the given one, else the query’s own, asked without arguments', () => {
  const asked: unknown[][] = []
  const query = { isError: true, refetch: (...given: unknown[]) => asked.push(given), retry: () => asked.push(['no']) }
  const state = toReadState(query, { what: 'the orders' })
  ;(state.onRetry as (event: unknown) => void)('a press')
  // One empty list of arguments means that refetch was called once, ahead of retry, and that the
  // press was not passed on.
  expect({ ...state, onRetry: asked }).toEqual({
    status: 'error',
    error: true,
    what: 'the orders',
    hasData: false,
    onRetry: [[]],
  })
})
