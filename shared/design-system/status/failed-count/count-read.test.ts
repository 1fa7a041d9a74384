/*
 * Runs a table of reads through both helpers; a row holds the read, its expected state and whether
 * its number is stale.
 */
import { expect, test } from 'vitest'
import { type CountRead, countIsStale, countReadState } from './count-read'

test.for<[CountRead | undefined, string, boolean]>([
  [undefined, 'ready', false],
  [{ hasData: true, status: 'error' }, 'ready', true],
  [{ hasData: true, error: true }, 'ready', true],
  [{ error: '', status: 'loading' }, 'loading', false],
  [{ error: false, status: 'idle' }, 'ready', false],
  [{ error: 0 }, 'failed', false],
])('%j is %s, stale: %s', ([read, state, isStale]) => {
  expect([countReadState({ read }), countIsStale(read)]).toEqual([state, isStale])
  // Distrust wins over everything, even a missing read, which is otherwise ready.
  expect(countReadState({ read, trustworthy: false })).toBe('failed')
})
