/*
 * Checks three tiles at zoom 6 by the path of their land: empty at sea, corners only inland, a
 * drawn outline on a shore.
 */
import { expect, test } from 'vitest'
import { mapTile } from './map-tile'

const landOf = (tile: string) => /<path d="([^"]*)"/.exec(tile)?.[1]

test.for([
  ['the open Atlantic', [6, 26, 26], /^$/],
  ['the middle of the Sahara', [6, 33, 27], /^M(?:(?:0|256) (?:0|256)L?){4,5}Z$/],
  ['a shore', [6, 33, 23], /^M.*[1-9]\d? \d+L/],
] as const)('land and sea lie where they are: %s', ([, [zoom, column, row], land]) => {
  expect(landOf(mapTile(zoom, column, row))).toMatch(land)
})
