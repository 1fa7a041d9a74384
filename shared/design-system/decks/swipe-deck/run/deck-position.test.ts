/*
 * Pins down how placeIn ranks a browsed stop, the touched card and the first open stop, and when
 * holdsAnother makes a refused card wait.
 */
import { expect, test } from 'vitest'
import { holdsAnother } from '../hand'
import { placeIn, type Walk } from './deck-position'

const walkOver = (open: readonly string[]): Walk => ({
  steps: [
    ...['a', 'b', 'c'].map((id) => ({ kind: 'card', id: `card:${id}`, item: { id } }) as Walk['steps'][number]),
    { kind: 'end', id: 'end' },
  ],
  // The end is never done, so the search for an open stop finds a place even when no card is open.
  isDone: ({ id }) => id !== 'end' && !open.includes(id.slice('card:'.length)),
})

test.for([
  ['the first open card', ['b', 'c'], null, null, 1],
  ['the card in hand', ['b', 'c'], null, 'card:c', 2],
  ['where the person has gone', ['b', 'c'], 'card:a', 'card:c', 0],
  ['the end, when all is done', [], 'end', null, 3],
  ['a card that arrives while the end shows', ['c'], 'end', null, 2],
] as const)('the deck stands on %s', ([, open, browseAt, touched, place]) => {
  expect(placeIn(walkOver(open), browseAt, touched)).toBe(place)
})

/**
 * The refused card is card:b in each case, so a touch on card:a in front makes it wait, while one
 * on card:c, which is not in front, does not.
 */
const FREE = { touched: null, front: 'card:a', isBusy: false }

test.for([
  [FREE, false],
  [{ ...FREE, touched: 'card:a' }, true],
  [{ ...FREE, touched: 'card:b', front: 'card:b' }, false],
  [{ ...FREE, touched: 'card:c' }, false],
  [{ ...FREE, isBusy: true }, true],
] as const)('with %o in hand a refused card waits: %s', ([hand, waits]) => {
  expect(holdsAnother(hand, 'card:b')).toBe(waits)
})
