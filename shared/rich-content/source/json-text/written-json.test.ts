/*
 * Runs texts with typical mistakes through the whole repair and compares the values, not the
 * mended JSON. Texts that break off, or hold no list or object, must give undefined.
 */
import { expect, test } from 'vitest'
import { parseWrittenJson } from './written-json'

// `{"a": {"b": 1}` ends with one closer; a repair that ends with two has closed it itself and is
// refused.
test.for([
  ['{"a": [1, 2,],}', { a: [1, 2] }],
  ['{"a": "one\ntwo"}', { a: 'one\ntwo' }],
  [String.raw`{"a": "\(\frac{1}{2}\) and \alpha",}`, { a: String.raw`\(\frac{1}{2}\) and \alpha` }],
  [String.raw`{"a": "one\ntwo\tthree",}`, { a: 'one\ntwo\tthree' }],
  ['{"a": "Er rief „Halt", dann ging er.", "b": ["a "b" c"]}', { a: 'Er rief „Halt“, dann ging er.', b: ['a "b" c'] }],
  ['{"a": 1},\n', { a: 1 }],
  ["{'a': True, b: None}", { a: true, b: null }],
  ['{"a": 1, // so it is\n}', { a: 1 }],
  ["{a: [{'b': 1}, // the first\n]}", { a: [{ b: 1 }] }],
  ["{'a': 'https://northwind.example/b'}", { a: 'https://northwind.example/b' }],
  ['{"a": {"b": 1}}}', { a: { b: 1 } }],
  ['{"a": {"b": 1}', undefined],
  [String.raw`{"a": "\frac{1}{2}`, undefined],
  ['{"a": "b', undefined],
  ['Only words', undefined],
  ['12', undefined],
] as const)('%j', ([text, value]) => {
  expect(parseWrittenJson(text)).toEqual(value)
})
