import { expect, test } from 'vitest'
import { isJsonFence } from './json-fence'

test.for([
  ['json5', 'anything', true],
  [' JSON ', '', true],
  ['yaml', '{"a": 1}', false],
  ['', '{"a": 1}', true],
  ['', '[1, 2]', true],
  ['', '{"a": ..., "b": [1, …], "c": "{\\"[:"}', true],
  ['', '[{"a": ...}, ...]', true],
  ['', 'key: value', false],
  ['', '{key: 1}', false],
  ['', '{}{}', false],
  ['', '["a": 1, ...]', false],
  ['', '{"a": go}', false],
  ['', '{"a": 1', false],
  ['', '{', false],
  ['', `[${'1'.repeat(50_000)}x]`, false],
] as const)('a fence of "%s" that holds %.40s is JSON: %s', ([language, code, expected]) => {
  expect(isJsonFence(language, code)).toBe(expected)
})

test('where only the language counts, the look of the code does not', () => {
  expect(isJsonFence('', '{"a": 1}', { strict: true })).toBe(false)
})

test.for([
  ['{"a": [1, ', true],
  ['[\n  {"a', true],
  ['{', false],
  ['[1, 2', false],
  ['{ a: 1', false],
] as const)('%j, of which more is to come, is JSON: %s', ([code, expected]) => {
  expect(isJsonFence('', code, { isArriving: true })).toBe(expected)
})
