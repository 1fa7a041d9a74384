/*
 * Checks what toTransferJson refuses, with the pointer to the offending place, and what it copies.
 * A last test covers how TransferError recognizes its instances.
 */
import { expect, test } from 'vitest'
import { TransferError } from './transfer-error'
import { toTransferJson } from './transfer-json'

const circle: Record<string, unknown> = {}
// The circle closes through a list, so it is found at /self/0, where the outer object turns up
// again.
circle.self = [circle]

test.for([
  [{ 'a/b': { '~': Number.NaN } }, 'unsupported-value', '/a~1b/~0'],
  [{ when: new Date(0) }, 'unsupported-value', '/when'],
  [{ missing: undefined }, 'unsupported-value', '/missing'],
  // biome-ignore lint/suspicious/noSparseArray: the hole is what is refused.
  [[1, , 3], 'unsupported-value', '/1'],
  [circle, 'circular-value', '/self/0'],
])('%j is refused as %s at %s', ([value, code, path]) => {
  expect(() => toTransferJson(value)).toThrow(expect.objectContaining({ code, path }))
})

test('plain JSON is copied, also what stands there twice', () => {
  const shared = { n: 1 }
  // The brackets make "__proto__" an own member; written without them, it would set the prototype.
  // The shared object stands in two places but never within itself, so it isn't circular.
  const value = { one: shared, two: [shared, null], ['__proto__']: 'own', gone: undefined }
  const copied = toTransferJson(value, { omitUndefinedObjectProperties: true })
  expect(JSON.stringify(copied)).toBe('{"one":{"n":1},"two":[{"n":1},null],"__proto__":"own"}')
  expect(copied).not.toHaveProperty(
    'one',
    expect.toSatisfy((one) => one === shared),
  )
})

test('an error of another copy of the module is one too', () => {
  expect({ [Symbol.for('quendal.brivel.operate.transfer-error')]: true }).toBeInstanceOf(TransferError)
})
