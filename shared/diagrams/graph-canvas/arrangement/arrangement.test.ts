/*
 * Checks the two ways in which a kept arrangement is handled: reading a raw value drops what can't
 * be used without failing, and a change is merged into whatever is kept at that moment. The tests
 * for changes run against a small store in memory.
 */
import { expect, test } from 'vitest'
import { choosing, folding, forgettingPlaces, keepChange, looking, placing, type RecordChange } from './changes'
import { readArrangementRecord } from './read-record'
import type { ArrangementStore } from './record'

const PLACE = { x: 1, y: 2 }
const EMPTY = { arrangement: 'own', places: {} }
/**
 * Offers two arrangements, with 'own' as the one to fall back on.
 */
const read = (raw: unknown) => readArrangementRecord(raw, (id) => ['own', 'flow-right'].includes(id), 'own')

// Bad parts are dropped as narrowly as possible: a coordinate that is a text costs only that box
// its place, while a zoom of 0 costs the whole viewport.
test.for([
  ['nothing', undefined, EMPTY],
  ['a text', '{}', EMPTY],
  ['an arrangement that is no longer offered', { arrangement: 'spiral' }, EMPTY],
  [
    'places of arrangements that are offered',
    { places: { 'flow-right@names': { a: PLACE }, spiral: { a: PLACE }, own: { a: { x: '1', y: 2 } } } },
    { ...EMPTY, places: { 'flow-right@names': { a: PLACE }, own: {} } },
  ],
  ['a viewport without a zoom', { viewport: { ...PLACE, zoom: 0 } }, EMPTY],
  [
    'a viewport of an unknown width',
    { viewport: { ...PLACE, zoom: 1, paneW: -3 } },
    { ...EMPTY, viewport: { ...PLACE, zoom: 1 } },
  ],
  ['folds and a density', { collapsed: ['a', 3], density: 'tiny' }, { ...EMPTY, collapsed: ['a'] }],
] as const)('%s', ([, raw, record]) => {
  expect(read(raw)).toEqual(record)
})

test('boxes can have any name', () => {
  // Parsed from text because `__proto__` in an object literal would set the prototype instead of
  // making a key.
  const places = JSON.parse('{ "own": { "__proto__": { "x": 1, "y": 2 }, "constructor": { "x": 3, "y": 4 } } }')
  expect(JSON.stringify(read({ places }).places)).toBe(JSON.stringify(places))
})

function keeping(value: unknown) {
  let kept = value
  const store: ArrangementStore = {
    // Hands out a copy, so a change that altered its input wouldn't show up as kept.
    read: () => structuredClone(kept),
    write(record) {
      kept = record
    },
  }
  return { kept: () => kept, keep: (change: RecordChange) => keepChange(store, change, 'own') }
}

test('a change leaves alone what another window has kept, and what this page does not offer', () => {
  const spiral = { arrangement: 'spiral', places: { spiral: { a: PLACE }, own: { a: PLACE } }, pinned: true }
  const { kept, keep } = keeping({ ...spiral, collapsed: ['theirs'] })
  keep(placing('own', new Map([['b', PLACE]])))
  // The change compares only 'gone' with 'mine', so 'theirs', which is in neither list, stays
  // folded.
  keep(folding(['gone'], ['mine']))
  keep(looking({ ...PLACE, zoom: 1 }))
  expect(kept()).toEqual({
    ...spiral,
    places: { spiral: { a: PLACE }, own: { a: PLACE, b: PLACE } },
    collapsed: ['mine', 'theirs'],
    viewport: { ...PLACE, zoom: 1 },
  })
  keep(choosing('flow-right'))
  keep(forgettingPlaces('own'))
  // Without a viewport, the kept one is removed.
  keep(looking(undefined))
  expect(kept()).toEqual({
    arrangement: 'flow-right',
    places: { spiral: { a: PLACE } },
    pinned: true,
    collapsed: ['mine', 'theirs'],
  })
})
