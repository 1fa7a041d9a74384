/*
 * Checks which strings of a JSON text get an accent, and how accents and variables cut the
 * coloured tokens of a line. The table holds code with the accents expected from it, in the order
 * of the text. `accentsOf` cuts each range out of its own line again, so a wrong line, start or
 * end shows up as a wrong text.
 */
import { expect, test } from 'vitest'
import { jsonAccents } from './json-accents'
import { tokensOfLine } from './line-tokens'

/** Each accented string with its accent, as `"text" accent`. */
function accentsOf(code: string): string[] {
  const lines = code.split('\n')
  return [...jsonAccents(code)].flatMap(([line, ranges]) =>
    ranges.map(({ start, end, accent }) => `${lines[line]?.slice(start, end)} ${accent}`),
  )
}

test.for<[what: string, code: string, accents: string[]]>([
  [
    'a schema',
    `{"__kind": "task", "properties": {
      "title": {"type": "string"}
    }, "required": ["title"], "type": ["object"]}`,
    ['"__kind" kind-key', '"task" kind-name', '"title" field', '"string" type', '"title" field', '"object" type'],
  ],
  [
    'the names a kind may have',
    '{"__kind": {"enum": ["a", "b"], "const": "c"}}',
    ['"__kind" kind-key', '"a" kind-name', '"b" kind-name', '"c" kind-name'],
  ],
  ['a colon on the next line', '{"__kind"\n : "a"}', ['"__kind" kind-key', '"a" kind-name']],
  ['an escaped quote', '{"__kind": "a\\"b"}', ['"__kind" kind-key', '"a\\"b" kind-name']],
  ['an open string', '{"type": "a\n"b": 1}', ['"a type']],
  ['a string alone', '"__kind"', []],
])('%s', ([, code, accents]) => {
  expect(accentsOf(code)).toEqual(accents)
})

test('accents and variables are laid over the tokens of a line', () => {
  const text = 'ab{{name}}cd'
  const coloured = [
    { content: 'ab{{na', light: 'red' },
    { content: 'me}}cd', light: 'blue' },
  ]
  const accents = [{ start: 1, end: 2, accent: 'type' }] as const
  const tokens = tokensOfLine(text, coloured, accents, true)
  // The accent from 1 to 2 cuts `b` out of the red token and drops its theme colour, so the accent
  // is what shows here. The variable lies across both coloured tokens and takes the place of its
  // part in each.
  expect(tokens.map(({ content, light, accent, variable }) => [content, light ?? accent ?? variable?.state])).toEqual([
    ['a', 'red'],
    ['b', 'type'],
    ['{{name}}', 'unbound'],
    ['cd', 'blue'],
  ])
  expect(tokensOfLine('', undefined, [], true)).toEqual([])
})
