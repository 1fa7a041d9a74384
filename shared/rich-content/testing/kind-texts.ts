import type { KindSchema } from '@quendal/content-ir/schema'
import * as fc from 'fast-check'

/** Kinds that use each kind of field, and each other. */
export const TEST_SCHEMAS: Readonly<Record<string, KindSchema>> = {
  plan: {
    kind: 'plan',
    fields: {
      title: { type: 'string', required: true },
      tasks: { type: 'array', itemKinds: ['task'] },
      mixed: { type: 'array', itemKinds: ['task', 'note'] },
      data: { type: 'json' },
      list: { type: 'json[]' },
      names: { type: 'string[]' },
      lead: { type: 'object', kind: 'note' },
      gone: { type: 'object', kind: 'gone' },
      inner: { type: 'inline_object', fields: { title: { type: 'string' }, data: { type: 'json' } } },
      counts: { type: 'record', values: 'number' },
      either: { type: 'union', scalars: ['number'], kinds: ['note'] },
    },
  },
  task: {
    kind: 'task',
    fields: {
      title: { type: 'string', required: true },
      tasks: { type: 'array', itemKinds: ['task'] },
      data: { type: 'json' },
    },
  },
  note: { kind: 'note', fields: { title: { type: 'string' }, lead: { type: 'object', kind: 'note' } } },
  whole: { kind: 'whole', fields: {}, root: { type: 'json' } },
}

const NAMES = [
  ...Object.keys(TEST_SCHEMAS.plan?.fields ?? {}),
  '__kind',
  '',
  'a.b',
  'a',
  'b',
  '__proto__',
  'constructor',
  '1',
]
const KINDS = ['plan', 'task', 'note', 'whole', 'gone', '']

const { json } = fc.letrec<{ json: string; member: string }>((tie) => ({
  json: fc.oneof(
    { depthSize: 'small', withCrossShrink: true },
    fc.constantFrom('1', '"a"', 'true', 'null', '"\\u0041"'),
    fc.array(tie('json'), { maxLength: 4 }).map((items) => `[${items.join(', ')}]`),
    fc.array(tie('member'), { maxLength: 6 }).map((members) => `{${members.join(',')}}`),
  ),
  member: fc.oneof(
    { arbitrary: fc.constantFrom(...KINDS).map((kind) => `"__kind":"${kind}"`), weight: 2 },
    {
      arbitrary: fc.tuple(fc.constantFrom(...NAMES), tie('json')).map(([name, value]) => `"${name}": ${value}`),
      weight: 5,
    },
  ),
}))

/** JSON of values with kinds, whole or cut off, in which names may come twice. */
export const kindTexts: fc.Arbitrary<string> = fc
  .tuple(
    fc.constantFrom('{"__kind":"plan",', '{"__kind":"task",', '{"title":"a",', '{'),
    fc.array(json, { minLength: 1, maxLength: 5 }),
    fc.array(fc.constantFrom(...NAMES), { minLength: 5, maxLength: 5 }),
    fc.nat(400),
  )
  .map(([start, values, names, cut]) => {
    const text = `${start}${values.map((value, index) => `"${names[index]}":${value}`).join(',')}}`
    return cut < text.length ? text.slice(0, cut) : text
  })
