import type { BridgeWorld } from '@quendal/window-layer/port'
import { afterEach, expect, test, vi } from 'vitest'
import { BUILT_METHODS } from '../contract/built'
import { SCREENS_METHODS } from '../contract/screens'

afterEach(() => vi.unstubAllGlobals())

/** Runs the script as on a page of this address. */
async function loadInto(address: string, script: 'screens' | 'built' = 'screens') {
  const location = new URL(address)
  const world = { scheme: location.protocol, expose: vi.fn(), tell: vi.fn() } satisfies BridgeWorld
  const addEventListener = vi.fn()
  for (const [name, value] of Object.entries({ bridgeWorld: world, location, addEventListener }))
    vi.stubGlobal(name, value)
  vi.resetModules()
  await (script === 'screens' ? import('./screens') : import('./built'))
  return { ...world, addEventListener }
}

test.for([
  ['file:///opt/orvek/dist/renderer/signed-out.html?asked=1', 1, 0],
  ['file:///data/pages/1.0/index.html', 0, 0],
  ['file:///data/pages/1.0/offline.html', 0, 0],
  ['https://acme.example/renderer/offline.html', 0, 1],
  ['http://acme.example/', 0, 0],
] as const)('%s gets %s object and %s key listener', async ([address, objects, listeners]) => {
  const { expose, addEventListener } = await loadInto(address)
  expect({ expose: expose.mock.calls.length, addEventListener: addEventListener.mock.calls.length }).toEqual({
    expose: objects,
    addEventListener: listeners,
  })
})

test.for([
  ['file:///opt/orvek/dist/renderer/problem.html?kind=missing', SCREENS_METHODS],
  ['file:///data/pages/1.0/index.html', BUILT_METHODS],
  ['file:///data/pages/1.0/problem.html', BUILT_METHODS],
] as const)('in a built window, %s gets an object of its own', async ([address, methods]) => {
  const { expose } = await loadInto(address, 'built')
  expect(expose.mock.calls).toEqual([['companyApp', methods]])
})

test.for([
  [{ ctrlKey: true }, true],
  [{ metaKey: true, key: 'J' }, true],
  [{}, false],
  [{ ctrlKey: true, key: 'k' }, false],
  [{ ctrlKey: true, shiftKey: true }, false],
  [{ ctrlKey: true, altKey: true }, false],
  [{ ctrlKey: true, isTrusted: false }, false],
] as const)('J with %j is taken from the page and told: %s', async ([held, taken]) => {
  const { tell, addEventListener } = await loadInto('https://acme.example/')
  const event = { key: 'j', isTrusted: true, preventDefault: vi.fn(), stopImmediatePropagation: vi.fn(), ...held }
  addEventListener.mock.lastCall?.[1](event)
  expect([tell, event.preventDefault, event.stopImmediatePropagation].map(({ mock }) => mock.calls)).toEqual(
    taken ? [[['shortcut:chat']], [[]], [[]]] : [[], [], []],
  )
})
