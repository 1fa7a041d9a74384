/*
 * Checks the order of fallback in resolveMenuContext with a table payload of 3 rows: a resolver in
 * the table's settings wins, empty settings fall through to the default maker, and having neither
 * gives null.
 */
import { expect, test } from 'vitest'
import { resolveMenuContext, type TableContextPayload } from './menu-context'

test('the table’s own context comes before the application’s', () => {
  const payload: TableContextPayload<object> = { level: 'table', rowCount: 3, columnIds: ['a'] }
  const own = { resolveTableContext: ({ rowCount }: { rowCount: number }) => `own ${rowCount}` }
  const makeDefault = ({ level }: { level: string }) => `default ${level}`
  expect([
    resolveMenuContext(payload, own, makeDefault),
    resolveMenuContext(payload, {}, makeDefault),
    resolveMenuContext(payload, undefined, undefined),
  ]).toEqual(['own 3', 'default table', null])
})
