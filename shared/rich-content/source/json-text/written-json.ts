// JSON as models write it: with a comma after the last item, a line break or a quote within a text, or formulas that have
// one backslash where JSON wants two.
import { parseJson } from '@quendal/kit/parse-json'
import { repairedForms } from './extract/repaired-forms'
import { withTexBackslashes } from './lenient'

/** The line without the comment at its end. Addresses, which have the same signs, stand in quotes. */
function withoutComment(line: string): string {
  const comment = line.indexOf('//', Math.max(line.lastIndexOf('"'), line.lastIndexOf("'")) + 1)
  return comment === -1 ? line : line.slice(0, comment)
}

/** The closers that a text ends with. Comments may stand between them. */
function closersAtEnd(written: string): string {
  const text = written.includes('//') ? written.split('\n').map(withoutComment).join('\n') : written
  const closers: string[] = []
  for (let at = text.length - 1; at >= 0 && /[\]}\s,]/.test(text.charAt(at)); at--) {
    if (/[\]}]/.test(text.charAt(at))) closers.unshift(text.charAt(at))
  }
  return closers.join('')
}

/** Words in German quotes, the second of which is the one that ends a text in JSON. */
const HALF_GERMAN = /„([^"“”„\n]*)"/g

/** The same value as JSON without mistakes. Nothing for what breaks off, or is no list or object. */
export function mendJson(written: string): string | undefined {
  const text = written.trim()
  // Texts are read again and again while they arrive, and the repair takes long.
  if (!/^[[{]/.test(text)) return undefined
  const closers = closersAtEnd(text)
  if (closers === '') return undefined
  const plain = withTexBackslashes(text)
  if (parseJson(plain) !== undefined) return plain
  for (const repaired of repairedForms(text.replace(HALF_GERMAN, '„$1“'))) {
    // The repair also closes what breaks off.
    if (closersAtEnd(repaired).length > closers.length) continue
    const json = withTexBackslashes(repaired)
    if (parseJson(json) !== undefined) return json
  }
  return undefined
}

/** The list or object that a model has written; nothing for what breaks off, or is something else. */
export function parseWrittenJson(text: string): unknown {
  const json = mendJson(text)
  return json === undefined ? undefined : parseJson(json)
}
