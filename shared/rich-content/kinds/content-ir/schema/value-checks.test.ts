/*
 * Pins down the exact sentences with which values are refused, then how an object is projected
 * onto its schema and what a missing field stands as. Most cases are rows of a table that go
 * through `check`, which wraps the field in a schema of kind `a`. The schema lookup they share
 * knows `leaf` alone and writes down the kinds that are asked for.
 */
import { expect, test } from 'vitest'
import type { KindField, KindFields, KindSchema } from './kind-schema'
import { defaultFieldValue, projectOntoSchema } from './projection'
import { validateObjectAgainstFields, validateObjectAgainstSchema, validateValueAgainstField } from './value-checks'

/**
 * The lower bound lets one nested schema serve both ways: a size of 2 passes and a size of 0 is
 * refused.
 */
const LEAF: KindSchema = { kind: 'leaf', fields: { size: { type: 'number', min: 1 } } }
/**
 * Never emptied between tests, and the rows with the kind `gone` add to it too, so a test may look
 * for a name in it but not compare the whole list.
 */
const requested: string[] = []
const schemas = {
  schemaOf: (kind: string) => (kind === 'leaf' ? LEAF : undefined),
  requestSchema: (kind: string) => void requested.push(kind),
}
/**
 * The kind comes first, so members that name a `__kind` of their own would replace it.
 */
const check = (fields: KindFields, members: object) =>
  validateObjectAgainstSchema({ __kind: 'a', ...members }, { kind: 'a', fields }, schemas)

// The last column is the expected sentence, or null for a valid value. An empty object passes as
// far as its schema for an `object` field, which gives it its kind by its place, but is refused by
// a union, where the value must name its kind. With `{ __kind: 5 }` the wrong kind is reported
// before the unknown schema of `gone`.
test.for<[KindField, unknown, string | null]>([
  [{ type: 'string' }, null, 'Field "x" cannot be null.'],
  [{ type: 'string', nullable: true }, null, null],
  [{ type: 'number', min: 1 }, 0, 'Field "x" must be >= 1.'],
  [{ type: 'number', min: 1 }, '1', 'Field "x" must be number.'],
  [{ type: 'number', max: 1 }, 2, 'Field "x" must be <= 1.'],
  [{ type: 'enum', values: ['a', 'b'] }, 'c', 'Field "x" must be one of: a, b.'],
  [{ type: 'enum', values: ['a'], open: true }, 'c', null],
  [{ type: 'enum', values: ['a'] }, 1, 'Field "x" must be a string.'],
  [{ type: 'json' }, null, null],
  [{ type: 'json[]' }, null, 'Field "x" on kind "a" cannot be null.'],
  [{ type: 'json[]' }, {}, 'Field "x" on kind "a" must be an array.'],
  [{ type: 'number[]' }, [1, '2'], 'Field "x" on kind "a" must be an array of numbers.'],
  [{ type: 'string[]', values: ['a', 'b'] }, ['a', 'c'], 'Field "x" on kind "a" items must be one of: a, b.'],
  [{ type: 'string[]', values: ['a'], open: true }, ['c'], null],
  [
    { type: 'union[]', scalars: ['string', 'number'] },
    [true],
    'Field "x" on kind "a" must be an array of string | number.',
  ],
  [{ type: 'array', itemKinds: ['leaf'] }, [1], null],
  [{ type: 'object', kind: 'gone' }, { __kind: 5 }, 'Field "x" on kind "a" must be kind "gone".'],
  [{ type: 'object', kind: 'gone' }, {}, 'Unknown nested kind "gone" on field "x".'],
  [{ type: 'object', kind: 'leaf' }, { size: 0 }, 'Field "size" must be >= 1.'],
  [{ type: 'object', kind: 'leaf' }, [], 'Field "x" on kind "a" must be an object.'],
  [
    { type: 'inline_object', fields: { y: { type: 'json[]' } } },
    { y: 1 },
    'Field "y" on kind "inline_object" must be an array.',
  ],
  [{ type: 'inline_object', fields: {} }, 1, 'Field "x" on kind "a" must be an inline object.'],
  [{ type: 'record', values: 'number' }, { a: 1, b: 'c' }, 'Record key "b" must be number.'],
  [{ type: 'record', values: 'json' }, 1, 'Field "x" on kind "a" must be a record object.'],
  [{ type: 'union', scalars: ['string'], kinds: ['leaf'] }, { __kind: 'leaf', size: 2 }, null],
  [{ type: 'union', scalars: ['string'], kinds: ['leaf'] }, {}, 'Field "x" on kind "a" must be one of kinds: leaf.'],
  [
    { type: 'union', scalars: ['string'], kinds: ['gone'] },
    { __kind: 'gone' },
    'Unknown union member kind "gone" on field "x".',
  ],
  [{ type: 'union', scalars: ['string', 'number'], kinds: ['leaf'] }, [], 'Field "x" must be string | number.'],
  [{ type: 'union', scalars: ['string'] }, {}, 'Field "x" on kind "a" must be string.'],
  [{ type: 'hologram' } as unknown as KindField, 1, 'Unsupported field schema for "x".'],
])('a field %j with the value %j: %s', ([field, value, error]) => {
  expect(check({ x: field }, { x: value }).error).toBe(error)
})

test('an object tells what it lacks and what nobody declared; missing schemas are asked for', () => {
  const fields: KindFields = { a: { type: 'string', required: true }, b: { type: 'object', kind: 'asked' } }
  // `a` is required, yet its absence is listed and is no error. The two odd keys exist on every
  // plain object's prototype, so they count as undeclared only while fields are looked up as own
  // properties. The brackets make `__proto__` a real member instead of setting the prototype.
  expect(check(fields, { constructor: 1, ['__proto__']: 2 })).toEqual({
    error: null,
    optionalMissing: ['a', 'b'],
    extraFields: ['constructor', '__proto__'],
  })
  // `asked` appears in no other test, so finding it proves that this call requested it.
  check(fields, { b: {} })
  expect(requested).toContain('asked')
  // The check against bare fields doesn't set `__kind` aside as the check against a schema does,
  // so it is listed as an extra key.
  expect(validateObjectAgainstFields({ __kind: 'a' }, {}, schemas).extraFields).toEqual(['__kind'])
})

// The second object names the right kind, so its schema's root form alone causes the refusal.
test.for<[object, KindSchema, string]>([
  [{}, LEAF, 'Object "__kind" is "missing", expected "leaf".'],
  [
    { __kind: 'a' },
    { kind: 'a', fields: {}, root: { type: 'json' } },
    'Kind "a" has a non-object root form and cannot be a "__kind" object.',
  ],
])('the object %j is refused', ([object, schema, error]) => {
  expect(validateObjectAgainstSchema({ ...object }, schema, schemas).error).toBe(error)
})

// This check goes by placement and doesn't look into objects: an empty one passes for kind `a`
// although no schema is given. A union takes an object only if it has kinds.
test.for<[KindField, 'scalar' | 'object' | 'array', unknown, string | undefined]>([
  [{ type: 'array', itemKinds: ['a'] }, 'object', {}, 'Field "x" must be an array.'],
  [{ type: 'object', kind: 'a' }, 'object', {}, undefined],
  [{ type: 'record', values: 'json' }, 'array', [], 'Field "x" must be a record object.'],
  [{ type: 'union', scalars: ['string'], kinds: ['a'] }, 'object', {}, undefined],
  [{ type: 'union', scalars: ['string'] }, 'object', {}, 'Field "x" must be a scalar.'],
  [{ type: 'boolean' }, 'scalar', 1, 'Field "x" must be boolean.'],
])('a field %j takes the %s %j as it is placed: %s', ([field, placement, value, error]) => {
  expect(validateValueAgainstField(field, placement, value, 'x')).toBe(error)
})

test('an object is projected onto its schema, and the rest is kept apart', () => {
  const fields: KindFields = {
    b: { type: 'string', required: true, default: 'unused' },
    a: { type: 'number' },
    c: { type: 'number' },
  }
  const { value, residue } = projectOntoSchema({ kind: 'k', fields }, { z: 1, a: 2 })
  // Compared as text because `toEqual` ignores the order of keys: `b` comes before `a` as in the
  // schema, not as in the object. The default `unused` isn't taken for the missing `b`, and the
  // optional `c` is left out.
  expect(JSON.stringify(value)).toBe('{"__kind":"k","b":"","a":2}')
  expect(residue).toEqual({ extra: { z: 1 }, optionalMissing: ['c'], notices: null })
  expect(projectOntoSchema({ kind: '', fields: {} }, {})).toEqual({ value: {}, residue: null })
})

// Being nullable goes before the type: the number stands as null.
test.for<[KindField, unknown]>([
  [{ type: 'number', nullable: true }, null],
  [{ type: 'union', scalars: ['boolean'] }, false],
  [{ type: 'union', scalars: [] }, {}],
  [{ type: 'array', itemKinds: ['a'] }, []],
])('a missing %j stands as %j', ([field, value]) => {
  expect(defaultFieldValue(field)).toEqual(value)
})
