/*
 * Checks the schema tools through their public index: finding the wrapper, naming types,
 * outlining, reporting findings, judging providers and rewriting. Two tables drive the small
 * cases, and one recursive schema, `TREE`, serves both the outline and the reference tests. Texts
 * with very long numbers go through `parseExactly`, because a literal in this file would lose its
 * digits before the code under test saw them.
 */
import { expect, test } from 'vitest'
import { jsonTextOf, parseExactly } from '../../source/json-text/format'
import {
  checkSchemaDocument,
  collectRefNames,
  detectSchemaDocument,
  outlineSchema,
  providerVerdicts,
  type SchemaDocument,
  type SchemaNode,
  schemaStats,
  schemaTypeLabel,
  stripSchemaDescriptions,
} from '.'

/**
 * An object schema with an empty `properties`, used wherever a case is about the wrapper and not
 * about what is in it.
 */
const OBJECT = { type: 'object', properties: {} }

// Pairs of a value and the wrapper expected, `undefined` where it must not pass for a schema. A
// known type alone is too little, but with an `enum`, even an empty one, it is enough. One extra
// key, `type: 'x'`, stops the envelope from being recognised. An empty name is reported as null,
// and `parameters` is chosen where `input_schema` is there too.
test.for<[unknown, unknown]>([
  [{ $schema: 'HTTPS://JSON-SCHEMA.ORG/x' }, { form: 'bare' }],
  [{ $schema: 'https://json-schema.org', __kind: 'contact' }, undefined],
  [{ type: 'string' }, undefined],
  [{ type: 'string', enum: [] }, { form: 'bare' }],
  [{ type: 'date', enum: [] }, undefined],
  [{ type: 'object', properties: { constructor: 5 } }, undefined],
  [
    { name: 'answer', schema: OBJECT },
    { form: 'output_envelope', name: 'answer', description: null, strict: null },
  ],
  [{ name: 'answer', schema: OBJECT, type: 'x' }, undefined],
  [
    { type: 'json_schema', json_schema: { name: '', strict: true, schema: OBJECT } },
    { form: 'response_format', name: null, description: null, strict: true },
  ],
  [
    { name: 'find', description: 'Finds', parameters: OBJECT, input_schema: OBJECT },
    { form: 'tool', name: 'find', description: 'Finds', key: 'parameters' },
  ],
  [[OBJECT], undefined],
])('%j is wrapped as %j', ([value, wrapper]) => {
  // `?.` lets a value that was not detected compare as `undefined`, like the second half of its
  // pair.
  expect(detectSchemaDocument(value)?.wrapper).toEqual(wrapper)
})

// Null leaves the label and shows as the last value, unless nothing else is in the union. A member
// that is no schema reads "?", and `const: null` reads "object", as `typeof` has it.
test.for<[SchemaNode, string, boolean]>([
  [{ type: ['string', 'null'] }, 'string', true],
  [{ anyOf: [{ $ref: '#/$defs/A' }, { type: 'null' }] }, 'ref A', true],
  [{ anyOf: [{ type: 'null' }] }, 'null', true],
  [{ oneOf: [{ type: 'string' }, 5] }, 'string | ?', false],
  [{ type: 'array', items: { type: 'array', items: { type: 'number' } } }, 'array of array of number', false],
  [{ const: null }, 'object', false],
  [{ enum: [1, 2] }, 'enum', false],
  [{}, 'any', false],
])('the type of %j reads %s', ([node, label, nullable]) => {
  expect(schemaTypeLabel(node)).toEqual({ label, nullable })
})

/**
 * The definition "a/b" holds a list of itself, so opening it without a stop would never end. Its
 * slash is written `~1` in the references, which tests the unescaping. `__kind` has a single
 * choice and so acts as a pinned value.
 */
const TREE: SchemaNode = {
  type: 'object',
  required: ['__kind', 'root'],
  properties: {
    __kind: { enum: ['tree'] },
    root: { $ref: '#/$defs/a~1b', description: 'The top' },
    tags: { type: 'array', items: { type: 'string' }, uniqueItems: false, maxItems: 3 },
  },
  $defs: {
    'a/b': {
      type: 'object',
      description: 'A node',
      properties: { next: { type: 'array', items: { $ref: '#/$defs/a~1b' } } },
    },
  },
}

// `root` opens "a/b" and shows its field `next`. The items of `next` point at "a/b" again, which
// is already open there, so they get no row and only the label names them.
test('an outline shows each field once, and a definition inside itself by its name', () => {
  // `undefined` in second place takes the default row limit.
  const rows = outlineSchema(TREE, undefined, { resolveRefs: true })
  expect(rows.map(({ depth, name, typeLabel, required }) => [depth, name, typeLabel, required])).toEqual([
    [0, '', 'object', true],
    [1, '__kind', 'enum', true],
    [1, 'root', 'object', true],
    [2, 'next', 'array of ref a~1b', false],
    [1, 'tags', 'array of string', false],
  ])
  expect(rows[1]).toMatchObject({ constValue: 'tree', enumValues: [], kindTag: true })
  // "The top" stands on the reference and "A node" on the definition: the words next to the
  // reference win.
  expect(rows[2]).toMatchObject({ description: 'The top', refName: 'a/b', hasChildren: true })
  expect(rows[4]).toMatchObject({ constraints: ['maxItems: 3', 'uniqueItems'], hasChildren: false })
  // The fields are the four rows below the root. The `enum` of `__kind` is not counted under
  // `enums`, because its single choice became the constant.
  expect(schemaStats(TREE, rows)).toMatchObject({
    fields: 4,
    objects: 2,
    arrays: 2,
    enums: 0,
    maxDepth: 2,
    kinds: ['tree'],
  })
  expect(outlineSchema(TREE, 2)).toHaveLength(2)
  // With references left closed, the name keeps its escape and the row is labelled as a reference.
  expect(outlineSchema(TREE)[2]).toMatchObject({ refName: 'a~1b', typeLabel: 'ref a~1b' })
})

// The null member gets no row and takes no number, so the array, second in the schema, is "#1" at
// `anyOf/0`.
test('items with fields, and the members of a union, are rows of their own', () => {
  const withFields = { type: 'object', properties: { a: {} } }
  const rows = outlineSchema({ anyOf: [{ type: 'null' }, { type: 'array', items: withFields }, withFields] })
  expect(rows.map(({ name, pointer }) => [name, pointer])).toEqual([
    ['', '#'],
    ['#1', '#/anyOf/0'],
    ['[]', '#/anyOf/0/items'],
    ['a', '#/anyOf/0/items/properties/a'],
    ['#2', '#/anyOf/1'],
    ['a', '#/anyOf/1/properties/a'],
  ])
})

/**
 * One line of text for each finding, so that a single comparison covers severity, place, wording
 * and order. The cast means that each value given here must be one that is detected.
 */
const messages = (value: unknown) =>
  checkSchemaDocument(detectSchemaDocument(value) as SchemaDocument).map(
    ({ severity, pointer, message }) => `${severity} ${pointer}: ${message}`,
  )

// The doubled "b" gives three findings: missing, listed twice, missing again.
// `additionalProperties` has the same bad type and `enum` as the definition `c`, yet only `c` is
// reported.
test('findings come in the order of the schema', () => {
  expect(
    messages({
      name: 'two words',
      schema: {
        type: ['null', 'object'],
        required: ['b', 'b'],
        anyOf: [],
        additionalProperties: { type: 'day', enum: 5 },
        $defs: { c: { type: 'day', enum: 5, required: 'x', properties: { d: true, __kind: { type: 'string' } } } },
      },
    }),
  ).toEqual([
    'error #: Name must be letters, numbers, _ or - (64 max).',
    'error #: Structured output needs an object at the root.',
    'warning #: required names "b", which is not a property here.',
    'warning #: "b" is listed twice in required.',
    'warning #: required names "b", which is not a property here.',
    'error #/$defs/c: Unknown type "day".',
    'error #/$defs/c: enum must be a non-empty list.',
    'error #/$defs/c: required must be a list of names.',
    'warning #/$defs/c/properties/__kind: __kind should pin one kind with const.',
    'error #/$defs/c/properties/d: Property "d" is not a schema.',
  ])
  // The same name passes when the schema is a tool's `parameters`. A bare schema without an object
  // at its root gets a warning, where the envelope above got an error.
  expect(messages({ name: 'two words', parameters: OBJECT })).toEqual([])
  expect(messages({ type: 'array', items: {} })).toEqual(['warning #: Structured output needs an object at the root.'])
})

// Takes pairs of provider and severity; path and message stay blank because the verdict is what is
// tested. The second case adds a warning for one provider to show that it does not soften the
// rejection.
test('a structural error rejects all providers, and a warning only adapts its own', () => {
  const verdicts = (...findings: [string, string][]) =>
    [
      ...providerVerdicts({
        findings: findings.map(([provider, severity]) => ({ provider, severity, path: '', message: '' })),
      }).values(),
    ].map(({ verdict }) => verdict)
  expect(verdicts(['openai', 'warning'])).toEqual(['adapted', 'accepted', 'accepted'])
  expect(verdicts(['structural', 'error'], ['google', 'warning'])).toEqual(['rejected', 'rejected', 'rejected'])
})

// Under `properties` the word "description" is a field's name and stays, while the note inside
// that field goes. `default` holds a value, so its description stays and its `$ref` is not
// collected: "none" is missing from the names.
test('descriptions go, but not a property of that name, nor what is a value', () => {
  const schema = {
    description: 'x',
    properties: { description: { type: 'string', $comment: 'x' } },
    default: { description: 'stays', $ref: '#/$defs/none' },
    items: [{ description: 'x', $ref: '#/definitions/a' }],
  }
  expect(stripSchemaDescriptions(schema)).toEqual({
    properties: { description: { type: 'string' } },
    default: { description: 'stays', $ref: '#/$defs/none' },
    items: [{ $ref: '#/definitions/a' }],
  })
  // Both schemas go in as one list. `TREE` refers to "a/b" twice and the set keeps it once;
  // sorting makes the order in which they were found irrelevant.
  expect([...collectRefNames([schema, TREE])].sort()).toEqual(['a', 'a/b'])
})

// 9007199254740993 is 2^53 + 1, which a plain number would round to 9007199254740992. There is
// nothing to strip here, so the text has to come back unchanged.
test('a number too long for the engine is a number, and keeps its digits', () => {
  const text = '{"type":"object","properties":{"id":{"const":9007199254740993}},"maximum":9007199254740993}'
  const schema = parseExactly(text) as SchemaNode
  expect(jsonTextOf(stripSchemaDescriptions(schema))).toBe(text)
  expect(outlineSchema(schema)[1]).toMatchObject({ typeLabel: 'number', constValue: '9007199254740993' })
})

// `String` would throw for `{"toString":1}`, and 12345678901234567890 would lose digits as a plain
// number. The 200,000 names and these two entries are all missing from `properties`, which makes
// 200,002 findings. The outline has just the root, since names in `required` make no rows.
test('a hostile or very long schema is checked and outlined like any other', () => {
  const names = Array.from({ length: 200_000 }, (_, index) => `"n${index}"`)
  const text = `{"type":"object","properties":{},"required":[{"toString":1},12345678901234567890,${names}]}`
  const doc = detectSchemaDocument(parseExactly(text)) as SchemaDocument
  const findings = checkSchemaDocument(doc)
  expect(findings).toHaveLength(200_002)
  expect(findings[1]?.message).toBe('required names "12345678901234567890", which is not a property here.')
  expect(outlineSchema(doc.schema)).toHaveLength(1)
})
