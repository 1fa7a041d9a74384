/*
 * Checks that kindControls turns a schema into controls, reads a text into a model, and writes a
 * changed model back by touching only the members that differ. Most cases share one schema and one
 * text, and spread a small change over the model parsed from it.
 */
import type { KindFields } from '@quendal/content-ir/schema/kind-schema'
import type { ControlModel } from '@quendal/rich-content/artifacts/editors/definition'
import { describe, expect, test } from 'vitest'
import { kindControls } from './kind-controls'

/**
 * The name constructor is one that plain objects inherit, so it shows that values are looked up as
 * own properties. The list field tags has no control and must drop out.
 */
const fields = {
  title: { type: 'string', required: true },
  note: { type: 'string' },
  tall: { type: 'number' },
  open: { type: 'boolean' },
  state: { type: 'enum', values: ['draft', 'in_review'] },
  tags: { type: 'string[]' },
  constructor: { type: 'string' },
} as unknown as KindFields
const { parse, fields: fieldsOf, serialize } = kindControls({ kind: 'berth', fields })
const modelOf = (text: string) => parse(text) as ControlModel
/**
 * Holds what a round trip through JSON.parse would lose: the digits of 4.10, the line break and an
 * integer beyond double precision. The state isn't among the schema's values, and other isn't in
 * the schema.
 */
const TEXT = `{ "__kind": "berth", "title": "North", "tall": 4.10,
  "open": true, "state": "lost", "tags": ["a"], "other": 12345678901234567890 }`

test('a kind’s fields are read with their places, in the order of the schema', () => {
  const values = modelOf(TEXT)
  // toEqual passes over undefined members, so the absent note and constructor needn't be listed.
  expect(values).toEqual({ title: 'North', tall: '4.10', open: true, state: 'lost' })
  expect(fieldsOf(values)).toEqual([
    { kind: 'text', key: 'title', label: 'Title' },
    { kind: 'text', key: 'note', label: 'Note' },
    { kind: 'number', key: 'tall', label: 'Tall' },
    { kind: 'toggle', key: 'open', label: 'Open' },
    {
      kind: 'choice',
      key: 'state',
      label: 'State',
      display: 'select',
      options: [
        { value: 'draft', label: 'Draft' },
        { value: 'in_review', label: 'In Review' },
        { value: 'lost', label: 'Lost' },
      ],
    },
    { kind: 'text', key: 'constructor', label: 'Constructor' },
  ])
})

describe('of the text only the changed values change', () => {
  // Each row has a change and the replacement it makes. The number 4.1 equals the written 4.10, so
  // nothing moves; an emptied number goes with its comma, while the required title stays as an
  // empty string.
  test.for([
    [{}, [TEXT, TEXT]],
    [{ tall: 4.1 }, [TEXT, TEXT]],
    [{ tall: '5.20' }, ['4.10', '5.20']],
    [{ tall: '' }, [', "tall": 4.10', '']],
    [{ title: '' }, ['"North"', '""']],
    [{ open: false }, ['true', 'false']],
    [{ state: 'draft' }, ['"lost"', '"draft"']],
    [{ note: 'By the "crane"' }, ['567890 }', '567890, "note": "By the \\"crane\\"" }']],
    [{ constructor: 'Yard' }, ['567890 }', '567890, "constructor": "Yard" }']],
  ] as const)('%o', ([change, [before, after]]) => {
    expect(serialize({ ...modelOf(TEXT), ...change }, TEXT)).toBe(TEXT.replace(before, after))
  })
})

test('another text has no fields, and stays as it is', () => {
  // The last text opens 100,000 objects and closes none, so it must end in a refusal and not in a
  // stack overflow.
  for (const text of ['{"__kind":"boat"}', '[1]', '{"title":"North"', '{"__kind":'.repeat(100_000)]) {
    expect(parse(text)).toEqual({ error: 'Only a JSON berth with its "__kind" can be edited with controls.' })
    expect(serialize({ title: 'South' }, text)).toBe(text)
  }
  const none = kindControls({ kind: 'berth', fields: { tags: { type: 'string[]' } } })
  expect(none.parse('{"__kind":"berth"}')).toEqual({ error: 'berth has no fields Controls can edit.' })
})
