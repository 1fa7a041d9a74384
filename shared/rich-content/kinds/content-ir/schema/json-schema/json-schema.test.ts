/*
 * Checks the conversion of JSON Schemas from outside, through `convertEmittedJsonSchema`. Most
 * cases go through `property`, which puts one schema under a root of kind `a` and returns the
 * resulting field, the problems as text and the child kinds. The other tests cover whole roots,
 * the columns of records, and two limits on effort: definitions that multiply and schemas that are
 * merely long. No state is shared between conversions, so the tests can run in any order.
 */
import { workOf } from '@quendal/rich-content/testing/work-of'
import { expect, test } from 'vitest'
import type { KindField } from '../kind-schema'
import { convertEmittedJsonSchema } from './'

/**
 * Without this tag, the root warning about a missing `__kind` would show up among the problems of
 * every property case.
 */
const TAG = { __kind: { const: 'a' } }
/** The field that a property of this schema becomes, and what was told about it. */
function property(schema: object, definitions = {}) {
  // Definitions are put under `$defs` even where a test refers to `#/definitions/`, since both
  // spellings look in the same table.
  const emitted = { properties: { ...TAG, x: schema }, $defs: definitions }
  const { schema: converted, problems, children } = convertEmittedJsonSchema('a', emitted)
  return {
    field: converted?.fields.x,
    told: problems.map(({ severity, message }) => `${severity}: ${message}`),
    children,
  }
}
const task = { type: 'object', properties: { __kind: { const: 'task' }, title: { type: 'string' } } }
/**
 * What `task` becomes as a child kind. `__kind` is missing from the fields because it names the
 * kind and is skipped as a property.
 */
const TASK = { task: { kind: 'task', fields: { title: { type: 'string' } } } }
/**
 * The closing message whenever a property gets no field. The problem told before it was an error
 * and appears as a warning in these cases, because the value is still carried as `json`.
 */
const lost =
  'warning: Field "x" has no exact field type — carried as any JSON value (json) rather than dropped from the kind.'

// Columns are the property's schema, the exact field, and then the problems in the order they are
// told. In the first case `multipleOf: 2` becomes `step: 2`, the maximum is dropped because `'x'`
// is no number, and the default stays although it is null, since only an undefined default counts
// as absent. A case without a third entry demands that nothing is told.
test.for<[object, KindField, ...string[]]>([
  [
    { type: 'integer', minimum: 1, maximum: 'x', multipleOf: 2, description: 'How many', default: null },
    { type: 'number', min: 1, step: 2, description: 'How many', default: null },
  ],
  [{ type: ['string', 'null'] }, { type: 'string', nullable: true }],
  [
    { enum: ['a', 1] },
    { type: 'enum', values: ['a'] },
    'warning: Enum contains non-string values; non-strings dropped.',
  ],
  [{ anyOf: [{ enum: ['a', 'b'] }, { type: 'string' }] }, { type: 'enum', values: ['a', 'b'], open: true }],
  [
    { anyOf: [{ type: 'string' }, { type: 'number' }, { type: 'null' }] },
    { type: 'union', scalars: ['string', 'number'], nullable: true },
    'warning: Converted anyOf/oneOf to union of: string, number.',
  ],
  [{ oneOf: [task, { type: 'null' }] }, { type: 'object', kind: 'task', nullable: true }],
  [
    { anyOf: [{ properties: { y: { type: 'string' } } }, { type: 'null' }] },
    { type: 'inline_object', fields: { y: { type: 'string' } }, nullable: true },
  ],
  [
    { anyOf: [{ type: 'array', items: {} }] },
    { type: 'json' },
    'warning: anyOf/oneOf with unsupported variants cannot be converted automatically.',
    lost,
  ],
  [
    { anyOf: [{ type: 'null' }] },
    { type: 'json' },
    'warning: anyOf/oneOf carried only null variants — widened to json (any value).',
  ],
  [{ type: ['string', 'boolean', 'null'] }, { type: 'union', scalars: ['string', 'boolean'], nullable: true }],
  [
    { type: ['string', 'array'] },
    { type: 'json' },
    'info: Union of [string, array] at "x" spans objects/arrays — carried as any JSON value (json).',
  ],
  [{}, { type: 'json' }, 'info: Typeless schema at "x" — any JSON value (json).'],
  [
    { type: 'array', items: task },
    { type: 'array', itemKinds: ['task'] },
  ],
  [
    { type: 'array', items: { anyOf: [{ enum: ['a'] }, { type: 'string' }] } },
    { type: 'string[]', values: ['a'], open: true },
  ],
  [
    { type: 'array', items: { anyOf: [{ type: 'string' }, { type: 'integer' }] } },
    { type: 'union[]', scalars: ['string', 'number'] },
  ],
  [{ type: 'array' }, { type: 'json' }, 'warning: Array field is missing items schema.', lost],
  [
    { additionalProperties: { type: 'number' }, type: 'object' },
    { type: 'record', values: 'number' },
  ],
  [
    { additionalProperties: { type: 'number' }, properties: { y: { type: 'string' } } },
    { type: 'inline_object', fields: { y: { type: 'string' } }, open: true },
    'warning: Typed additionalProperties alongside declared properties is not representable — treated as an OPEN object (extra values unconstrained).',
  ],
  [
    { type: 'object', additionalProperties: false },
    { type: 'inline_object', fields: {} },
  ],
  [
    { allOf: [{ type: 'string' }, { properties: { y: { type: 'string' } } }] },
    { type: 'inline_object', fields: { y: { type: 'string' } } },
    'warning: allOf merged using first object branch only.',
  ],
  [{ $ref: '#' }, { type: 'object', kind: 'a' }],
  [
    { $ref: 'https://x/y' },
    { type: 'json' },
    'warning: Unresolvable $ref ("https://x/y") — only "#", "#/$defs/<name>" and "#/definitions/<name>" are supported.',
    lost,
  ],
])('a property %j becomes %j', ([schema, field, ...told]) => {
  expect(property(schema)).toMatchObject({ field, told })
  // `toMatchObject` above would accept extra keys on the field; this makes the comparison strict.
  expect(property(schema).field).toEqual(field)
})

test('a definition stands for a kind when it names one, else for what it holds', () => {
  // In `a~1b%20c`, `~1` stands for a slash and `%20` for a space, so the reference finds the
  // definition `a/b c`. Its `next` points back to itself while it is being inlined, which ends as
  // `json` with an info instead of recursing without end.
  const list = { properties: { next: { $ref: '#/$defs/a~1b%20c' }, task: { $ref: '#/$defs/Task' } } }
  const { field, told, children } = property({ $ref: '#/definitions/a~1b%20c' }, { 'a/b c': list, Task: task })
  expect(field).toEqual({
    type: 'inline_object',
    fields: { next: { type: 'json' }, task: { type: 'object', kind: 'task' } },
  })
  expect(told).toEqual(['info: Self-referencing structure "#/$defs/a~1b%20c" — carried as any JSON value (json).'])
  // The child is listed by its declared kind `task`, not by the definition's name `Task`. The list
  // declares no kind, so it leaves no child.
  expect(children).toEqual(TASK)
})

test('definitions that double at every level end as any JSON value', () => {
  // Both properties refer to the next level, so 60 levels would unfold into about 2 to the power
  // of 60 nodes if nothing stopped them.
  const level = (index: number) => ({
    properties: { a: { $ref: `#/$defs/${index + 1}` }, b: { $ref: `#/$defs/${index + 1}` } },
  })
  const definitions = Object.fromEntries(Array.from({ length: 60 }, (_, index) => [index, level(index)]))
  const { field, told } = property({ $ref: '#/$defs/0' }, definitions)
  expect(field?.type).toBe('inline_object')
  // Going down through `a` uses up the node budget, so the outermost `b`, which is converted last,
  // gets no field and tells the last problem.
  expect(told.at(-1)).toMatch(/^warning: Field "b" has no exact field type/)
  expect(told.length).toBeLessThan(20_000)
})

// Columns are the case name, the emitted value, the expected schema and the problems. Errors keep
// their severity here, as no property around the root could carry the value as `json`. The field
// named `constructor` shows that a name inherited by plain objects is handled like any other, and
// null gives no schema and no problem either.
test.for<[string, unknown, unknown, string[]]>([
  ['a list', { type: 'array', items: { type: 'string' } }, { kind: 'a', fields: {}, root: { type: 'string[]' } }, []],
  [
    'the form that models are given',
    { json_schema: { name: 'n', schema: { properties: TAG } } },
    { kind: 'a', fields: {} },
    [],
  ],
  [
    'a root without a kind',
    { properties: { constructor: { type: 'string' } }, required: ['constructor'] },
    { kind: 'a', fields: { constructor: { type: 'string', required: true } } },
    [
      'warning: Root object needs __kind:"a" at runtime (OPTION 1: server injects, OPTION 2: use agent schema with __kind).',
    ],
  ],
  ['a text', 'x', null, ['error: Kind "a": emitted_json_schema is not a JSON object.']],
  [
    'a root that has no field type',
    { type: 'array' },
    null,
    [
      'error: Array field is missing items schema.',
      'error: Root schema could not be converted (see problems above) — expected an object with properties, a scalar/array/json root, or an open object.',
    ],
  ],
  ['nothing', null, null, []],
])('the whole of a schema: %s', ([, emitted, schema, told]) => {
  const converted = convertEmittedJsonSchema('a', emitted)
  expect(converted.schema).toEqual(schema)
  expect(converted.problems.map(({ severity, message }) => `${severity}: ${message}`)).toEqual(told)
})

test('a kind of records has their columns too', () => {
  // `_new` is declared as a string here, while the record column of that name is a boolean, so the
  // result shows which of the two wins.
  const emitted = { properties: { ...TAG, _new: { type: 'string' } } }
  const { schema } = convertEmittedJsonSchema('a', emitted, { disposition: 'record' })
  // The order counts as well: the schema's own `_new` keeps its first place and its type, and the
  // three columns it lacks follow.
  expect(Object.entries(schema?.fields ?? {}).map(([name, { type }]) => `${name}: ${type}`)).toEqual([
    '_new: string',
    '_replaces: string',
    '_record_id: string',
    '_records: json[]',
  ])
})

test('ten times the schema takes about ten times the work', () => {
  // Three shapes that take turns: a list without items, which tells problems, variants with a
  // reference, and a nested object. With problems piling up, going through the whole list again
  // for each property would make the work grow with the square of the count.
  const odd = [{ type: 'array' }, { anyOf: [{ type: 'string' }, { $ref: '#/$defs/a' }] }, { properties: { a: {} } }]
  const schemaOf = (count: number) => ({
    properties: Object.fromEntries(Array.from({ length: count }, (_, index) => [`p${index}`, odd[index % 3]])),
    $defs: { a: { type: 'string' } },
  })
  const work = (count: number) => workOf(() => convertEmittedJsonSchema('a', schemaOf(count)))
  // Ten times the properties may cost at most a little over ten times the work; quadratic growth
  // would bring the ratio close to 100.
  expect(work(3000) / work(300)).toBeLessThan(11)
})
