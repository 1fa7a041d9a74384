/*
 * Exercises the schema cache against a fake source that gives a fixed answer and counts its calls.
 * The cases cover values with and without kind tags, the wording of errors, the reasons why a
 * check cannot be made, and how long a schema is kept. Time comes from a clock that the test sets
 * itself, so expiry needs no waiting.
 */
import { Ajv } from 'ajv'
import { expect, test, vi } from 'vitest'
import { createKindSchemaCache, type KindSchemaSource } from './kind-validation'

/**
 * Ajv refuses a `$schema` that it does not know, so the successful checks show that this one does
 * no harm. Both the object and its parts forbid additional properties, so a `__kind` would fail
 * there if it were checked like other keys.
 */
const TASK = {
  $schema: 'https://example.org/unknown',
  $id: 'https://example.org/task',
  type: 'object',
  properties: { title: { type: 'string' }, parts: { type: 'array', items: { additionalProperties: false } } },
  additionalProperties: false,
}
const sourceOf = (answer: Awaited<ReturnType<KindSchemaSource['kindSchema']>>) => ({
  kindSchema: vi.fn(async () => answer),
})

test('a value may name its kinds or leave them out', async () => {
  const cache = createKindSchemaCache(sourceOf({ schema: TASK, version: '1' }))
  for (const value of [{ title: 'a' }, { __kind: 'task', title: 'a', parts: [{ __kind: 'part' }] }]) {
    expect(await cache.validate(value, 'task')).toEqual({
      kind: 'task',
      checked: true,
      ok: true,
      errors: [],
      degradedReason: null,
    })
  }
})

test('the errors are those of the value as it stands when the schema names the kind', async () => {
  // Here the schema has its own rule for `__kind`, so the wrong tag must be reported. Under the
  // plain TASK the same tag brings no error.
  const named = { ...TASK, properties: { ...TASK.properties, __kind: { const: 'task' } } }
  const errors = async (schema: object, value: unknown) => {
    const cache = createKindSchemaCache(sourceOf({ schema: { ...schema }, version: null }))
    return (await cache.validate(value, 'task')).errors
  }
  const value = { __kind: 'other', title: 1 }
  expect(await errors(TASK, value)).toEqual(['sample failed schema: /title must be string'])
  expect(await errors(named, value)).toEqual([
    'sample failed schema: /title must be string; /__kind must be equal to constant',
  ])
  // Twenty required names are missing, yet the text has just eight parts: the list of errors is
  // capped.
  const wide = { required: Array.from({ length: 20 }, (_, index) => `f${index}`) }
  expect((await errors(wide, {}))[0]?.split('; ')).toHaveLength(8)
})

test('a value that contains itself has failed', async () => {
  // The title is wrong as well, but the expected error stands at the root and not at `/title`.
  const value: Record<string, unknown> = { title: 1 }
  value.parts = [value]
  const { ok, errors } = await createKindSchemaCache(sourceOf({ schema: TASK, version: '1' })).validate(value, 'task')
  expect({ ok, errors }).toEqual({ ok: false, errors: [expect.stringContaining('sample failed schema: (root) ')] })
})

// Each row holds the source's method, the expected reason and a part of the error text.
test.for<[KindSchemaSource['kindSchema'], string, string]>([
  [
    async () => ({ unavailable: 'kind_not_registered' }),
    'kind_not_registered',
    'kind "a" is not registered in content_ir.kind_definition',
  ],
  [
    async () => ({ schema: null, version: null }),
    'schema_unavailable',
    'kind "a" has no emitted_json_schema — nothing to validate against',
  ],
  [
    async () => {
      // A source that throws must lead to a result with a reason, not to a rejected promise.
      throw new Error('no network')
    },
    'catalog_unreachable',
    'could not read the contract for kind "a": no network',
  ],
  [
    async () => ({ schema: { $ref: '#/gone' }, version: null }),
    'schema_invalid',
    'kind "a" has an uncompilable emitted_json_schema: emitted_json_schema failed to compile: ',
  ],
])('a kind that cannot be checked says why: %s', async ([kindSchema, degradedReason, error]) => {
  const result = await createKindSchemaCache({ kindSchema }).validate({}, 'a')
  expect(result).toMatchObject({ checked: false, ok: false, degradedReason })
  expect(result.errors[0]).toContain(error)
})

test('a schema is read again once it is older than the time it is kept, or forgotten', async () => {
  let time = 0
  const source = sourceOf({ schema: TASK, version: '1' })
  const cache = createKindSchemaCache(source, { now: () => time })
  const readsAfter = async (at: number) => {
    time = at
    // The same `$id` comes with each reading.
    expect((await cache.validate({}, 'task')).ok).toBe(true)
    return source.kindSchema.mock.calls.length
  }
  // An age of exactly 30,000 ms still uses the kept schema; one millisecond more causes the second
  // reading.
  expect([await readsAfter(0), await readsAfter(30_000), await readsAfter(30_001)]).toEqual([1, 1, 2])
  cache.invalidate('task')
  // The clock has not moved since the last reading, so only the call to invalidate can explain a
  // third.
  expect(await readsAfter(30_001)).toBe(3)
  await expect(cache.validate({}, '')).rejects.toThrow(
    'validateAgainstKind: "kind" must be a non-empty slug (received string)',
  )
})

test('a schema is compiled once for all values that are checked with it', async () => {
  // Spying on the prototype also catches calls on an Ajv instance that is made elsewhere.
  const compile = vi.spyOn(Ajv.prototype, 'compile')
  // The copy is a new object, so nothing kept for TASK itself by earlier tests can affect the
  // count.
  const cache = createKindSchemaCache(sourceOf({ schema: { ...TASK }, version: '1' }))
  for (let index = 0; index < 1000; index++) await cache.validate({ title: `${index}` }, 'task')
  expect(compile).toHaveBeenCalledOnce()
})
