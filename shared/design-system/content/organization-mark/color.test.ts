/*
 * Checks the background and the letter colour that organizationColor gives for chosen, unusable
 * and missing colours.
 */
import { expect, test } from 'vitest'
import { organizationColor } from './color'

// The character code of "a" is 97, and 97 % 8 = 1 picks the hue 262 when the chosen colour is
// unusable.
test.for([
  ['a', ' Teal ', '#0f7f85', '#fff'],
  ['a', '#FFFFFF', '#ffffff', '#17171c'],
  ['a', '#fff', 'hsl(262 62% 46%)', '#fff'],
  ['a', 'constructor', 'hsl(262 62% 46%)', '#fff'],
  ['', null, 'hsl(217 62% 46%)', '#fff'],
  ['Northwind', null, 'hsl(152 62% 46%)', '#fff'],
] as const)('"%s" with the colour %j', ([key, chosen, background, color]) => {
  expect(organizationColor(key, chosen)).toEqual({ background, color })
})
