/*
 * Checks that sorting gives one order whether rows carry the stored snake_case names or the
 * camelCase ones of the resolver.
 */
import { expect, test } from 'vitest'
import { sortKindComponentRows } from './component-rows'

test('stored rows and those of the resolver come in the same order', () => {
  const stored = [
    { id: 'a', component_key: 'generic_structured', created_at: '2026-01-01' },
    { id: 'b', component_key: 'card', created_at: '2026-01-03' },
    { id: 'c', component_key: 'list', created_at: '2026-01-02' },
  ]
  const held = stored.map(({ id, component_key, created_at }) => ({
    id,
    componentKey: component_key,
    createdAt: created_at,
  }))
  // The generic row "a" comes last although it is the oldest; "c" precedes "b" by its earlier
  // date.
  const orders = [sortKindComponentRows(stored), sortKindComponentRows(held)].map((rows) => rows.map(({ id }) => id))
  expect(orders).toEqual([
    ['c', 'b', 'a'],
    ['c', 'b', 'a'],
  ])
})
