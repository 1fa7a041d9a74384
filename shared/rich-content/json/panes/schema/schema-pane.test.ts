/*
 * Checks the path from a schema to the rows of its pane, and the words of the verdict above them.
 * The schemas are small literals, and their rows are written as indented names, so that each
 * expected list reads like the outline itself. Folding and the row limit have tests of their own.
 * The verdict is tested from ready-made check states, so no real check runs.
 */
import { expect, test } from 'vitest'
import type { SchemaNode } from '../../schema'
import { type SchemaCheckState, schemaVerdict } from './schema-check'
import { collapseSingleVariants, openRows, schemaPaneRows } from './schema-rows'

const text = { type: 'string' }
const object = (properties: object) => ({ type: 'object', properties })

const outline = (schema: SchemaNode) => collapseSingleVariants(schemaPaneRows(schema).rows)
/**
 * Two spaces stand for each level and `?` for a field that isn't required: an optional `city` at
 * depth 2 is written `'    city?'`. The root's name is empty, hence `root`.
 */
const written = (schema: SchemaNode) =>
  outline(schema).map(({ depth, name, required }) => `${'  '.repeat(depth)}${name || 'root'}${required ? '' : '?'}`)

test.each<[string, SchemaNode, string[]]>([
  [
    'a definition shows where it is used, or else at the end',
    {
      ...object({ home: { $ref: '#/$defs/place' } }),
      $defs: { place: object({ city: text }), left: object({ at: { $ref: '#/$defs/place' } }) },
    },
    ['root', '  home?', '    city?', '  $defs/left?', '    at?', '      city?'],
  ],
  [
    'a single variant gives its fields to its field',
    object({
      home: { anyOf: [object({ at: { anyOf: [object({ city: text }), { type: 'null' }] } }), { type: 'null' }] },
    }),
    ['root', '  home?', '    at?', '      city?'],
  ],
  [
    'two variants stay apart',
    object({ home: { anyOf: [object({ a: text }), object({ b: text })] }, last: text }),
    ['root', '  home?', '    #1', '      a?', '    #2', '      b?', '  last?'],
  ],
  [
    'a field may be called like a variant',
    object({ '#1': object({ a: text }), last: text }),
    ['root', '  #1?', '    a?', '  last?'],
  ],
])('%s', (_, schema, rows) => {
  expect(written(schema)).toEqual(rows)
})

test('what lies under a closed row is hidden, the row itself is not', () => {
  const rows = outline(object({ a: object({ b: object({ c: text }) }), d: text }))
  const names = openRows(rows, new Set(['#/properties/a'])).map(({ name }) => name)
  // Closing `a` at depth 1 hides `b` and `c` at depths 2 and 3; `d` is at depth 1 again and ends
  // the hiding.
  expect(names).toEqual(['', 'a', 'd'])
})

test('a schema with more fields than fit is cut', () => {
  const many = Object.fromEntries(Array.from({ length: 3000 }, (_, index) => [`f${index}`, text]))
  // The root's fields alone pass the limit, so the unused definition must add no row.
  const { rows, capped } = schemaPaneRows({ ...object(many), $defs: { other: object(many) } })
  expect([rows.length, capped]).toEqual([2000, true])
})

const done = (...providers: string[]): SchemaCheckState => ({
  at: 'done',
  ms: 1,
  report: { findings: providers.map((provider) => ({ provider, severity: 'error', path: '#', message: '' })) },
})

// Providers are named in a fixed order, not that of the findings, and a `structural` finding
// counts against all three.
test.each<[SchemaCheckState, string]>([
  [{ at: 'checking' }, 'Checking'],
  [{ at: 'failed', error: 'gone' }, 'Check failed'],
  [{ at: 'unavailable' }, 'Structure valid'],
  [done(), 'Valid for all'],
  [done('google', 'openai'), 'Not valid for OpenAI, Gemini'],
  [done('structural'), 'Not valid for OpenAI, Anthropic, Gemini'],
])('the verdict on %j', (check, words) => {
  expect(schemaVerdict([], check).text).toBe(words)
  // An error in the structure outweighs every state of the check, even a finished one without
  // findings.
  expect(schemaVerdict([{ severity: 'error', pointer: '#', message: '' }], check).text).toBe('Not valid')
})
