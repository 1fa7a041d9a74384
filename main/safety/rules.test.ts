import { expect, test } from 'vitest'
import { frameAllowed, inAppPath } from './rules'

const places = () => [{ origin: 'https://acme.example', prefix: '/app' }]
const ownOrigins = () => ['https://www.orvek.example']
const list = [
  { origin: 'https://video.example', prefix: '/embed' },
  { origin: 'https://www.orvek.example', prefix: '/forms' },
]

test.for([
  ['data:text/html,a', [], true],
  ['blob:https://acme.example/1', [], true],
  ['about:srcdoc', [], true],
  ['https://acme.example/app/a', [], true],
  ['https://acme.example/admin', null, false],
  ['https://www.orvek.example/forms', null, false],
  ['https://www.orvek.example/forms', list, true],
  ['https://video.example/embed/1', list, true],
  ['https://video.example/other', list, false],
  ['https://video.example/other', null, true],
  ['https://video.example/other', [], false],
  ['no address', null, false],
] as const)('a frame on %s with the list %j: %s', ([address, frames, allowed]) => {
  expect(frameAllowed(address, { places, ownOrigins, frames: () => frames })).toBe(allowed)
})

test.for([
  ['file:///portal/x?a=1#b', '/portal/x?a=1#b'],
  ['file:///pages/1/index.html', null],
  ['file:///portal/../etc', null],
  ['file://server/portal', null],
  ['https://acme.example/portal', null],
] as const)('the in-app path of %s is %s', ([address, path]) => {
  expect(inAppPath(address, 'file:///pages/1/')).toBe(path)
})
