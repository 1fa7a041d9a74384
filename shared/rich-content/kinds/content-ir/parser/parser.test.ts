/*
 * Runs texts through the kind parser and checks both the events it emits and the envelope that
 * buildIrEnvelope makes of the same text. The event tests go through eventsOf, which feeds the
 * pieces to a parser, ends it and hands back copies; told turns those into lines that read well in
 * an expected list. Two property tests compare results over generated texts: one against the same
 * text cut elsewhere and against JSON.parse, the other against a simpler store fed with the same
 * events. The envelope tests mostly match partially, so members left out of an expectation are
 * unchecked.
 */
import { ownValue } from '@quendal/kit/own-value'
import { kindTexts, TEST_SCHEMAS } from '@quendal/rich-content/testing/kind-texts'
import { PlainRegionStore } from '@quendal/rich-content/testing/plain-region-store'
import { HUNT } from '@quendal/rich-content/testing/scraps'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import type { KindSchema } from '../schema'
import { buildIrEnvelope } from './build-envelope'
import type { KindParserEvent } from './events'
import { createKindParser, type KindParserOptions } from './kind-parser'

/** The events, each copied at once, since their values are alive. */
function eventsOf(pieces: readonly string[], options: Partial<KindParserOptions> = {}): KindParserEvent[] {
  const events: KindParserEvent[] = []
  // The options come after the default schemas and before onEvent, so a test can swap the schemas
  // but can't displace the collector.
  const parser = createKindParser({
    schemas: TEST_SCHEMAS,
    ...options,
    onEvent: (event) => events.push(structuredClone({ ...event })),
  })
  for (const piece of pieces) parser.push(piece)
  // Ending matters even for whole texts: only then is a cut-off root reported as an error, and an
  // object still waiting for its schema given up as plain data.
  parser.end()
  return events
}

/** The events in a line each, without what only repeats the text. */
const told = (text: string, options?: Partial<KindParserOptions>) =>
  eventsOf([text], options).map((event) => {
    const { type, at: _, ...about } = event
    // Arrays are joined by slashes, so the path ['tasks', 0] reads path=tasks/0 and the root's
    // path reads path= with nothing after it. A skipped member becomes an empty list, which flat()
    // removes.
    const parts = Object.entries(about).map(([key, value]) =>
      key === 'value' || key === 'residue' ? [] : `${key}=${Array.isArray(value) ? value.join('/') : value}`,
    )
    return [type, ...parts.flat()].join(' ')
  })

// The note schema doesn't know b and has an optional lead. Both facts are told only at the closing
// brace, though b was read before it, because until then the object can still change. The first
// snapshot precedes any field.
test('a value is told as it arrives, and checked when it closes', () => {
  expect(told('{"__kind":"note","title":"a","b":1}')).toEqual([
    'object_start path=',
    'pending_kind path=',
    'kind_identified kind=note path=',
    'kind_wait_end path= outcome=identified kind=note',
    'block_snapshot kind=note path= complete=false',
    'field kind=note path=title key=title',
    'block_snapshot kind=note path= complete=false',
    'optional_field_missing kind=note path= field=lead',
    'extra_field kind=note path= field=b',
    'block_snapshot kind=note path= complete=true',
    'object_complete kind=note path=',
    'complete kind=note',
  ])
})

test('a schema that can be had is asked for, and waited for until the end', () => {
  const asked: string[] = []
  // This source never has a schema but can be asked for one, which is what makes the parser emit
  // pending_schema.
  const schemas = { get: () => undefined, request: (kind: string) => void asked.push(kind) }
  expect(told('{"__kind":"note"}', { schemas }).slice(2)).toEqual([
    'kind_identified kind=note path=',
    'kind_wait_end path= outcome=identified kind=note',
    'pending_schema kind=note path=',
    'complete kind=note',
    'raw_object path= reason=No block schema registered for "note". kind=note cause=unverified',
  ])
  expect(asked).toEqual(['note'])
})

// The root's complete event stands before the object's own closing events: the end of the text
// doesn't wait for the schema, while the checks against it do.
test('a schema that comes late settles what waits for it', () => {
  const events: string[] = []
  const schemas = { get: () => undefined, request: () => {} }
  const parser = createKindParser({ schemas, onEvent: ({ type }) => events.push(type) })
  parser.push('{"__kind":"note","title":"a"}')
  parser.notifySchemaArrived('note', TEST_SCHEMAS.note)
  parser.end()
  expect(events.slice(-4)).toEqual(['complete', 'optional_field_missing', 'block_snapshot', 'object_complete'])
})

// Each row holds the text, the reason and the kind that the raw object reports. A row without a
// kind demands that the event has none.
test.for<[string, string, string?]>([
  [
    '{"__kind":"plan","title":"a","lead":{"title":"b","__kind":"task"}}',
    'Speculated kind "note" contradicted by __kind "task".',
  ],
  [
    '{"__kind":"plan","title":"a","mixed":[{"__kind":"plan","title":"a"}]}',
    'Kind "plan" is not allowed in "mixed" on "plan" (expected one of: task, note).',
    'plan',
  ],
  ['{"__kind":"plan","title":"a","lead":{"x":1}}', 'Object carries none of "note"\'s fields.', 'note'],
  ['{"__kind":"note","constructor":1,"title":"a","title":"b"}', 'Duplicate key "title".', 'note'],
  ['{"a":1}', 'Object is missing "__kind".'],
  ['{"__kind":"plan","title":"a","counts":{"x":"y"}}', 'Record field "x" must be number.'],
  ['{"__kind":"plan","title":"a","inner":{"title":1}}', 'Field "title" must be string.'],
  ['{"__kind":"note","title":1}', 'Field "title" must be string.', 'note'],
  ['{"__kind":"plan","title":"a","gone":{"title":"b"}}', 'Object is missing "__kind".', 'gone'],
])('%j holds plain data: %s', ([text, reason, kind]) => {
  // One bad object can make others plain too, so only the first such event is compared.
  const raw = eventsOf([text]).filter((event) => event.type === 'raw_object')
  expect(raw[0]).toMatchObject({ reason, ...(kind && { kind }) })
  // The partial match above says nothing of kind when the row omits it; this line also catches an
  // unexpected one.
  expect(raw[0]?.kind).toBe(kind)
})

// The task is guessed from the list before its __kind is read. When __kind then agrees, no second
// identification follows, hence one line for tasks/0.
test('a guess may be replaced by another kind that the list takes', () => {
  const text = '{"__kind":"plan","title":"a","tasks":[{"title":"b","__kind":"task"}],"mixed":[{"__kind":"note"}]}'
  expect(told(text).filter((line) => line.startsWith('kind_identified'))).toEqual([
    'kind_identified kind=plan path=',
    'kind_identified kind=task path=tasks/0 speculative=true',
    'kind_identified kind=note path=mixed/0',
  ])
  expect(told('{"title":"b"}', { expectedRootKind: 'note' }).at(-1)).toBe('complete kind=note')
})

test.for([
  ['{"a":1,}', 'Object closed too early. Expected key.'],
  ['{"a":[1,]}', 'Array closed too early. Expected value.'],
  ['[1]', 'Root value must be a JSON object.'],
  ['"a"', 'Root value must be a JSON object.'],
  ['{"a":1} 2 ', 'Unexpected token after complete JSON object.'],
  ['{"a" 1 ', 'Unexpected value inside object. Expected colon.'],
  ['{"a":[1 2 ', 'Unexpected value inside array. Expected commaOrEnd.'],
  ['{"a":1 "b"', 'Unexpected value inside object. Expected commaOrEnd.'],
  ['{:', 'Unexpected colon.'],
  ['{,', 'Unexpected comma.'],
  ['{]', 'Unexpected closing bracket.'],
  ['{"a":1', 'Stream ended before the root JSON object was complete.'],
  [`{"a":${'['.repeat(100_000)}`, 'Nested too deeply.'],
] as const)('%j is broken: %s', ([text, reason]) => {
  // The error has to be the last event, so nothing may be told after it, not even by end(). The
  // deep nesting row also shows that depth gives an event and not a thrown stack overflow.
  expect(eventsOf([text]).at(-1)).toMatchObject({ type: 'error', reason })
})

test('however the text is cut, the events are the same, and the value is that of JSON.parse', async () => {
  await fc.assert(
    fc.property(kindTexts, fc.array(fc.nat(300), { maxLength: 6 }), (text, cuts) => {
      // With a text of 10 characters and cuts 7, 300 and 3, the places are 0, 3, 7, 10, 10, and
      // the pieces cover 0–3, 3–7 and 7–10, followed by two empty ones. Empty pushes are thus
      // tested too. The comparator is needed because a plain sort would order numbers as strings.
      const places = [
        0,
        ...cuts.map((cut) => Math.min(cut, text.length)).sort((one, other) => one - other),
        text.length,
      ]
      const pieces = places.map((place, index) => text.slice(place, places[index + 1] ?? text.length))
      const events = eventsOf([text])
      expect(eventsOf(pieces)).toEqual(events)
      const complete = events.find((event) => event.type === 'complete')
      // Broken texts may have no complete event and are then compared only between cuttings.
      if (complete) expect(complete.value).toEqual(JSON.parse(text))
    }),
    HUNT,
  )
})

test('an envelope is what it would be if each event changed all values around it at once', async () => {
  await fc.assert(
    fc.property(kindTexts, fc.boolean(), (text, canRequest) => {
      // Those names have rules of their own.
      fc.pre(!/"(?:|1|a\.b|__proto__)":/.test(text))
      // Both ways to supply schemas are tried. The request method does nothing, so an unknown kind
      // stays unanswered until the end.
      const schemas = canRequest ? { get: (kind: string) => ownValue(TEST_SCHEMAS, kind), request() {} } : TEST_SCHEMAS
      const plain = new PlainRegionStore()
      for (const event of eventsOf([text], { schemas })) plain.applyEvent(event)
      const { root, nodeIndex } = buildIrEnvelope(text, { schemas })
      const { kind, kindState, status, value, residue } = root
      const expected = plain.buildEnvelope()
      expect({ root: { kind, kindState, status, value, residue }, nodeIndex }).toEqual(expected)
      // toEqual ignores the order of members, so the strings are compared as well.
      expect(JSON.stringify(value)).toBe(JSON.stringify((expected.root as typeof root).value))
    }),
    HUNT,
  )
})

// An unknown member of a typed object leaves the value for residue.extra: x goes to the root's, y
// to that of the tasks.0 entry. A task without a title stays resolved with an empty one, but a
// title of the wrong type makes the object raw and keeps its data as written.
test.for<[string, object]>([
  [
    '{"__kind":"plan","title":"a","x":1,"tasks":[{"__kind":"task","title":"b","y":2}]}',
    {
      root: {
        kind: 'plan',
        kindState: 'resolved',
        status: 'complete',
        value: { __kind: 'plan', title: 'a', tasks: [{ __kind: 'task', title: 'b' }] },
        residue: { extra: { x: 1 }, notices: null },
      },
      nodeIndex: {
        'tasks.0': { kind: 'task', kindState: 'resolved', status: 'complete', residue: { extra: { y: 2 } } },
      },
    },
  ],
  [
    '{"__kind":"gone","a":1}',
    {
      root: {
        kind: 'gone',
        kindState: 'unverified',
        value: { __kind: 'gone', a: 1 },
        residue: { notices: [{ code: 'raw_fallback', message: 'No block schema registered for "gone".' }] },
      },
    },
  ],
  [
    '{"__kind":"task","data":1,"title":2}',
    {
      root: { kind: 'task', kindState: 'raw', status: 'complete', value: { __kind: 'task', data: 1, title: 2 } },
    },
  ],
  ['{"__kind":"task","data":1}', { root: { kindState: 'resolved', value: { __kind: 'task', title: '', data: 1 } } }],
  ['[1]', { root: { kind: '', kindState: 'raw', status: 'error', value: {} } }],
  [
    '{"__kind":"note","title":"a","lead":{"ti',
    { root: { kind: 'note', status: 'error', value: { __kind: 'note', title: 'a' } } },
  ],
  [
    '{"__kind":"note","title":"a"} b',
    { root: { kind: 'note', kindState: 'resolved', status: 'error', value: { title: 'a' } } },
  ],
])('the envelope of %j', ([text, envelope]) => {
  expect(buildIrEnvelope(text, { schemas: TEST_SCHEMAS })).toMatchObject(envelope)
})

// Index keys are paths joined by dots, so "a.b" and a → b share a key, and the nested one wins it.
// The empty name can't be told from the root. Those two losers, x 1 and 2, get their extras put
// back into the value; x 3 and 4 stay in the index.
test('names that are empty or hold dots keep their objects apart', () => {
  const odd: KindSchema = {
    kind: 'odd',
    fields: {
      '': { type: 'object', kind: 'note' },
      'a.b': { type: 'object', kind: 'note' },
      'c.d': { type: 'object', kind: 'note' },
      a: { type: 'inline_object', fields: { b: { type: 'object', kind: 'note' } } },
    },
  }
  const note = (x: number) => `{"title":"t","x":${x}}`
  const text = `{"__kind":"odd","":${note(1)},"a.b":${note(2)},"c.d":${note(3)},"a":{"b":${note(4)}}}`
  const { root, nodeIndex } = buildIrEnvelope(text, { schemas: { ...TEST_SCHEMAS, odd } })
  // Were the root plain data, the extras would remain in the value for another reason, and the
  // next check would mean less.
  expect(root.kindState).toBe('resolved')
  expect(root.value).toEqual({
    __kind: 'odd',
    '': { __kind: 'note', title: 't', x: 1 },
    'a.b': { __kind: 'note', title: 't', x: 2 },
    'c.d': { __kind: 'note', title: 't' },
    a: { b: { __kind: 'note', title: 't' } },
  })
  expect(Object.entries(nodeIndex ?? {}).map(([key, { residue }]) => [key, residue?.extra])).toEqual([
    ['c.d', { x: 3 }],
    ['a.b', { x: 4 }],
  ])
})

// The first x waits for a schema that never comes. If it were still reported at the end, the store
// would write it over the 5 and add an entry for lead.x.
test('a value that a second key replaced does not come back with the schemas that it waited for', () => {
  const schemas = { get: (kind: string) => ownValue(TEST_SCHEMAS, kind), request() {} }
  const text = '{"__kind":"plan","title":"a","lead":{"title":"b","x":{"__kind":"gone"},"x":5}}'
  const { root, nodeIndex } = buildIrEnvelope(text, { schemas })
  expect(root.value).toMatchObject({ lead: { x: 5 } })
  expect(Object.keys(nodeIndex ?? {})).toEqual(['lead'])
})

test('the envelope of an unchanged text is answered itself', () => {
  const text = '{"__kind":"note"}'
  const existing = buildIrEnvelope(text, { schemas: TEST_SCHEMAS })
  expect(buildIrEnvelope(text, { schemas: TEST_SCHEMAS, existing })).toBe(existing)
  // A trailing space leaves the JSON value alike, yet the text differs, so a new envelope is due.
  expect(buildIrEnvelope(`${text} `, { schemas: TEST_SCHEMAS, existing })).not.toBe(existing)
})
