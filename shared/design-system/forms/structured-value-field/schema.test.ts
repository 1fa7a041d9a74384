/*
 * Checks which editor a schema leads to, and that references that loop or run on still come to an
 * end. The table covers single schemas; the tests after it follow a tree, a long chain, and values
 * held against a mode.
 */
import { expect, test } from 'vitest'
import { declaredKind, fieldMode, fitsMode, resolveSchema, schemaOf, structuredShape } from './schema'

const TEXT = { type: 'string' }
const PERSON = { type: 'object', properties: { name: TEXT } }
/**
 * A node's children refer back to the node itself.
 */
const TREE = {
  $ref: '#/$defs/node',
  $defs: {
    node: { type: 'object', properties: { name: TEXT, children: { type: 'array', items: { $ref: '#/$defs/node' } } } },
  },
}

test.for<[unknown, string]>([
  [TEXT, 'scalar'],
  [{ type: ['integer', 'null'] }, 'scalar'],
  [{ enum: ['a', 'b'] }, 'scalar'],
  [{ anyOf: [TEXT, { type: 'null' }] }, 'scalar'],
  [{ anyOf: [TEXT, { type: 'number' }] }, 'json'],
  [{ type: 'array', items: TEXT }, 'stringlist'],
  [{ type: 'array', items: PERSON }, 'objects'],
  [{ type: 'array', items: { type: 'number' } }, 'json'],
  [PERSON, 'object'],
  [{ properties: { name: TEXT } }, 'object'],
  [{ type: 'object' }, 'json'],
  [{ type: 'object', properties: { __kind: { const: 'x' } } }, 'json'],
  [{ $ref: '#/constructor' }, 'json'],
  [{ $ref: 'https://a.example/schema' }, 'json'],
  [{ type: 'constructor' }, 'json'],
  ['no schema', 'json'],
])('%j is edited as %s', ([schema, mode]) => {
  // Each schema is its own root too, so '#/constructor' is searched in the schema itself, and
  // found only if it were an own key.
  expect(fieldMode(schema, schemaOf(schema), []).mode).toBe(mode)
})

test('a tree is laid out once, and goes on as JSON', () => {
  const node = fieldMode(TREE, TREE, [])
  expect([structuredShape(TREE), resolveSchema(TREE, TREE)]).toEqual(['object', TREE.$defs.node])
  // Holds '#/$defs/node' by now. The children's items refer to it again, which ends the form
  // there.
  const trail = 'trail' in node ? node.trail : []
  expect(fieldMode(TREE.$defs.node.properties.children, TREE, trail).mode).toBe('json')
})

test('a chain of references ends, however long it is', () => {
  // Each link points to the next. Resolving stops after eight steps, at a node that still holds
  // just a reference, so it has no type and falls to JSON.
  const chain = Object.fromEntries(Array.from({ length: 40 }, (_, n) => [`s${n}`, { $ref: `#/s${n + 1}` }]))
  expect(fieldMode({ $ref: '#/s0' }, chain, []).mode).toBe('json')
})

test('kinds, and values that a form would write over', () => {
  expect(declaredKind({ properties: { __kind: { const: 'person' } } })).toBe('person')
  const person = fieldMode(PERSON, PERSON, [])
  // A missing value and an empty record can be filled in by the form; a text or a list would be
  // lost to it.
  expect([null, {}, 'Ada', [1]].map((value) => fitsMode(person, value))).toEqual([true, true, false, false])
})
