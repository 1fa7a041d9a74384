import { expect, test } from 'vitest'
import { blockedSiteOf, foreignFrameOpenUrl, mailAddressOf } from './foreign-addresses'
import { documentFrameSandbox } from './html-document-frame'
import { inlineFrameHeight } from './inline-size'
import { FRAME_BLOCKED, FRAME_CANVAS, FRAME_OPEN_FOREIGN, FRAME_SIZE } from './messages'
import { wheelPixels } from './scroll-chaining'

const NONCE = 'nonce-of-a-frame'

test.for([
  [
    { type: FRAME_SIZE, nonce: NONCE, height: 0.2 },
    { height: 1, canvas: false },
  ],
  [
    { type: FRAME_CANVAS, nonce: NONCE, height: 799.5 },
    { height: 800, canvas: true },
  ],
  [
    { type: FRAME_SIZE, nonce: NONCE, height: 1e9 },
    { height: 100_000, canvas: false },
  ],
  [{ type: FRAME_SIZE, nonce: 'another-frame', height: 10 }, undefined],
  [{ type: FRAME_SIZE, nonce: NONCE, height: '10' }, undefined],
  [{ type: FRAME_SIZE, nonce: NONCE, height: Number.POSITIVE_INFINITY }, undefined],
  [{ type: 'other', nonce: NONCE, height: 10 }, undefined],
  [null, undefined],
] as const)('%j tells the height %j', ([message, size]) => {
  expect(inlineFrameHeight(message, NONCE)).toEqual(size)
})

test.for([
  [' https://a.example/b ', 'https://a.example/b'],
  ['//a.example', 'https://a.example/'],
  ['javascript:run()', null],
  ['/own', null],
  ['https://', null],
  [1, null],
] as const)('an embed of %s opens %s', ([url, address]) => {
  expect(foreignFrameOpenUrl({ type: FRAME_OPEN_FOREIGN, url })).toBe(address)
})

test.for([
  ['mailto:a@a.example?subject=Hi%20you&attach=/etc/hosts&BODY=1#x', 'mailto:a@a.example?subject=Hi%20you&BODY=1'],
  ['mailto:a@a.example?%61ttach=/etc/hosts', 'mailto:a@a.example'],
  ['https://a.example/?mailto:b', null],
] as const)('a link to %s writes to %s', ([url, address]) => {
  expect(mailAddressOf({ type: FRAME_OPEN_FOREIGN, url })).toBe(address)
})

test('no flags give a framed page our origin', () => {
  expect(documentFrameSandbox(' allow-scripts allow-same-origin\nALLOW-SAME-ORIGIN  allow-popups ')).toBe(
    'allow-scripts allow-popups',
  )
})

test.for([
  [0, { dx: 1, dy: 3 }],
  [1, { dx: 16, dy: 48 }],
  [2, { dx: 500, dy: 1500 }],
])('a wheel in mode %s', ([deltaMode, way]) => {
  expect(wheelPixels({ deltaX: 1, deltaY: 3, deltaMode: deltaMode as number }, 500)).toEqual(way)
})

test('a page can ask only for single sites by their names', () => {
  const told = ['https://cdn.example:8443', 'https://*', 'https://a.example;frame-src', 'https://a.example/b', 'data:']
  expect(told.map((site) => blockedSiteOf({ type: FRAME_BLOCKED, site }))).toEqual([
    told[0],
    ...Array(4).fill(undefined),
  ])
})
