/*
 * Feeds texts to the streaming tokenizer and compares a log of what comes out: each token as its
 * offset and JSON value, then the message if reading threw, and last the position reached. Each
 * text is read twice, whole and one character at a time, and both logs must be the same, so no
 * token, offset or error may depend on where a piece ends.
 */
import { expect, test } from 'vitest'
import { type JsonToken, StreamingJsonTokenizer } from './tokenizer'

function tokensOf(pieces: readonly string[]): string[] {
  const told: string[] = []
  const tokenizer = new StreamingJsonTokenizer(({ value, at }: JsonToken) =>
    told.push(`${at} ${JSON.stringify(value)}`),
  )
  try {
    for (const piece of pieces) tokenizer.push(piece)
    tokenizer.end()
  } catch (error) {
    told.push((error as Error).message)
  }
  // For "truex " the message names offset 0, where the word starts, but the position is 6, since
  // the space that ended the word was read too.
  return [...told, `${tokenizer.position}`]
}

test.for<[string, string[]]>([
  ['{"a":1}', ['0 "{"', '1 "a"', '4 ":"', '5 1', '6 "}"', '7']],
  [' true\u00a0null ', ['1 true', '6 null', '11']],
  [String.raw`"\n\t\"\/\u0041\ud83d\ude00	"`, ['0 "\\n\\t\\"/A😀\\t"', '29']],
  ['12', ['0 12', '2']],
  ['truex ', ['Invalid JSON primitive "truex" at 0', '6']],
  ['-,', ['Invalid JSON primitive "-" at 0', '2']],
  ['01 ', ['Invalid JSON primitive "01" at 0', '3']],
  ['1"a" ', ['Invalid JSON primitive "1"a"" at 0', '5']],
  ['"ab', ['Stream ended while parsing JSON string at 3', '3']],
  ['"a\\', ['Stream ended while parsing JSON escape at 3', '3']],
  ['"\\u00', ['Stream ended while parsing JSON unicode at 5', '5']],
  ['"a\nb"', ['Invalid unescaped newline in JSON string at 2', '3']],
  ['"\\x"', ['Invalid JSON escape sequence at 2', '3']],
  ['"\\u00g"', ['Invalid unicode escape at 5', '6']],
  ['@a', ['Unexpected character "@" at 0', '1']],
])('%j holds the tokens %j, in whatever pieces it comes', ([text, tokens]) => {
  expect(tokensOf([text])).toEqual(tokens)
  expect(tokensOf([...Array(text.length).keys()].map((at) => text.charAt(at)))).toEqual(tokens)
})
