import { expect, test } from 'vitest'
import { hexToHsv, hsvToHex } from './hsv'

test.for([
  ['#000000', { h: 0, s: 0, v: 0 }],
  ['#ffffff', { h: 0, s: 0, v: 1 }],
  ['#ff0000', { h: 0, s: 1, v: 1 }],
  ['#00ff00', { h: 120, s: 1, v: 1 }],
  ['#ff00ff', { h: 300, s: 1, v: 1 }],
  ['#336666', { h: 180, s: 0.5, v: 0.4 }],
] as const)('%s is %j, and back', ([hex, hsv]) => {
  expect(hexToHsv(hex)).toEqual(hsv)
  expect(hsvToHex(hsv)).toBe(hex)
})
