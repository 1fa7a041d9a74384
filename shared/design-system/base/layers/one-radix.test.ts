import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

// `vaul` and `cmdk` bring Radix parts of their own. A second copy would be a second world of layers and focus traps.
test('npm resolves every Radix part to one copy', () => {
  const lock = readFileSync(join(import.meta.dirname, '../../../../package-lock.json'), 'utf8')
  const places = Object.keys(JSON.parse(lock).packages).filter((place) =>
    /node_modules\/(@radix-ui\/[^/]+|radix-ui)$/.test(place),
  )
  const copies = Map.groupBy(places, (place) => place.split('node_modules/').at(-1))

  expect(copies.get('@radix-ui/react-dismissable-layer')).toHaveLength(1)
  expect([...copies.values()].filter(({ length }) => length > 1)).toEqual([])
})
