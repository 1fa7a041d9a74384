import { expect, test } from 'vitest'
import { flattenSurfaceChain, surfaceActionFromRow } from '.'

const surface = (surfaceName: string, ...names: string[]) => ({ surfaceName, actions: names.map((name) => ({ name })) })

test('a row loses its empty fields, but a null that is copied straight stays', () => {
  const row = {
    id: '1',
    name: 'send',
    label: null,
    input: null,
    item_type: '',
    triggered_by: ['menu'],
    code_ref: null,
    sort_order: 0,
  }
  expect(surfaceActionFromRow(row)).toStrictEqual({
    name: 'send',
    label: null,
    triggeredBy: ['menu'],
    sortOrder: 0,
    origin: { source: 'surface-action', id: '1' },
  })
})

test("a child's action takes the place of its parent's", () => {
  expect(flattenSurfaceChain([surface('root', 'a', 'b'), surface('child', 'c', 'a')])).toStrictEqual([
    { name: 'a', category: 'applet', declaredOn: 'child' },
    { name: 'b', category: 'applet', declaredOn: 'root' },
    { name: 'c', category: 'applet', declaredOn: 'child' },
  ])
})

test.for([
  [[...'aba'].map((name) => surface(name)), 'inheritance CYCLE detected at "a". Fix the surface chain: a → b → a'],
  [[...'abcdefg'].map((name) => surface(name)), 'inheritance chain for "g" exceeds depth 5: a → b → c → d → e → f → g'],
  [[surface('a', 'x', 'x')], 'surface "a" declares Action "x" twice. Names are unique; nothing was overwritten.'],
] as const)('a broken chain is refused: %#', ([chain, message]) => {
  expect(() => flattenSurfaceChain(chain)).toThrow(`[actions] ${message}`)
})
