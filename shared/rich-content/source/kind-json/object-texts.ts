import { parseJson } from '@quendal/kit/parse-json'
import { type LiteralToken, literalTokens } from './quoted'

// Objects that are written in another notation than JSON, as JSON.

const PYTHON_WORDS: Readonly<Record<string, string>> = { True: 'true', False: 'false', None: 'null' }

export const ifJson = (text: string): string | null => (parseJson(text) === undefined ? null : text)

/** An object literal with bare keys, single quotes, comments and trailing commas. */
export function objectLiteralToJson(text: string): string | null {
  const tokens = literalTokens(text, { quotes: `"'`, hasComments: true })
  const textBeside = (index: number, step: 1 | -1): string | undefined => {
    let beside = index + step
    while (tokens[beside]?.type === 'blank') beside += step
    return tokens[beside]?.text
  }
  const written = tokens.map((token, index) => {
    // One blank stays, or two numbers could become one.
    if (token.type === 'blank') return ' '
    if (token.type === 'string') return inDoubleQuotes(token)
    if (token.type === 'name' && textBeside(index, 1) === ':' && '{,'.includes(textBeside(index, -1) ?? ' '))
      return `"${token.text}"`
    return token.text === ',' && ']}'.includes(textBeside(index, 1) ?? ' ') ? '' : token.text
  })
  return ifJson(written.join(''))
}

/** A dictionary as Python prints it. */
export function dictReprToJson(text: string): string | null {
  const tokens = literalTokens(text, { quotes: `"'` })
  if (tokens.at(-1)?.isOpen) return null
  const written = tokens.map((token) => {
    if (token.type === 'string') return inDoubleQuotes(token)
    return (token.type === 'name' && Object.hasOwn(PYTHON_WORDS, token.text) && PYTHON_WORDS[token.text]) || token.text
  })
  return ifJson(written.join(''))
}

function inDoubleQuotes({ text, isOpen }: LiteralToken): string {
  const inside = text.slice(1, isOpen ? undefined : -1)
  return `"${inside.replace(/\\(.)|"/gs, (pair, escaped) => (escaped === "'" ? "'" : escaped ? pair : '\\"'))}"`
}
