import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

// `vaul` and `cmdk` bring Radix parts of their own; a second copy would be a second world of layers and focus traps.
// Two copies of the code editor's parts refuse each other's extensions.
test.for([
  ['Radix', /node_modules\/(@radix-ui\/[^/]+|radix-ui)$/, '@radix-ui/react-dismissable-layer'],
  ['CodeMirror', /node_modules\/(@codemirror\/[^/]+|@lezer\/(?:common|highlight))$/, '@codemirror/state'],
] as const)('npm resolves every part of %s to one copy', ([, parts, one]) => {
  const lock = readFileSync(join(import.meta.dirname, '../../../../package-lock.json'), 'utf8')
  const places = Object.keys(JSON.parse(lock).packages).filter((place) => parts.test(place))
  const copies = Map.groupBy(places, (place) => place.split('node_modules/').at(-1))

  expect(copies.get(one)).toHaveLength(1)
  expect([...copies.values()].filter(({ length }) => length > 1)).toEqual([])
})
