import { endOfString } from '../quoted-parts'

/** Whole strings in other quotes, or one such quote alone; signs; words. */
const TOKENS =
  /"|'[^'\\\n]*(?:\\.[^'\\\n]*)*'|[`´‘’“”][^`´‘’“”\\\n]*(?:\\.[^`´‘’“”\\\n]*)*[`´‘’“”]|['`´‘’“”]|[{}[\],:]|[^\s"'`´‘’“”{}[\],:]+/g

const QUOTE = /^["'`´‘’“”]/

const CLOSED_BY: Readonly<Record<string, string>> = { '}': '{', ']': '[' }

/** In how many places a text breaks the order of JSON, roughly: values without commas, commas without values and so on. */
export function countMistakes(text: string): number {
  const open: string[] = []
  let mistakes = 0
  /** A value has just ended, and a word may go on with the next one. */
  let last: 'value' | 'word' | 'none' = 'none'
  /** The member has had its colon. */
  let hasColon = false
  TOKENS.lastIndex = 0
  for (let token = TOKENS.exec(text); token; token = TOKENS.exec(text)) {
    const sign = token[0]
    const isOpener = sign === '{' || sign === '['
    const opener = CLOSED_BY[sign]
    if (sign === ',' || sign === ':') {
      const isMisplaced = sign === ':' && (hasColon || open.at(-1) !== '{')
      if (last === 'none' || isMisplaced) mistakes++
      hasColon = sign === ':'
      last = 'none'
    } else if (opener) {
      if (open.at(-1) === opener) open.pop()
      else mistakes++
      hasColon = open.at(-1) === '{'
      last = 'value'
    } else {
      const isWord = !isOpener && !QUOTE.test(sign)
      if (last === 'value' || (last === 'word' && !isWord)) mistakes++
      if (isOpener) open.push(sign)
      hasColon &&= !isOpener
      last = isOpener ? 'none' : isWord ? 'word' : 'value'
      const end = sign === '"' ? endOfString(text, token.index) : TOKENS.lastIndex
      if (end === -1) break
      TOKENS.lastIndex = end
    }
  }
  return mistakes + open.length
}
