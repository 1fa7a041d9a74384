/*
 * Takes a quote whose first line names a known callout, with the lines directly below that also
 * begin with >.
 */
import { type Detector, island } from '../scanner'

const OPENER = /^>[ \t]*\[!([^\]]+)\]([+-])?/
const QUOTED = /^ {0,3}>/

// biome-ignore format: a list of words reads better in rows
const NAMES = new Set([
  'note', 'seealso', 'example', 'tip', 'hint', 'important', 'warning', 'warn', 'attention', 'caution', 'danger', 'error',
  'failure', 'fail', 'missing', 'bug', 'info', 'abstract', 'summary', 'tldr', 'todo', 'success', 'check', 'done',
  'question', 'help', 'faq', 'quote', 'cite',
])

/** A quote that begins with `[!note]`. */
export const callout: Detector = (scanner, { start, line, body }) => {
  const [, written = '', sign] = OPENER.exec(body) ?? []
  const name = written.toLowerCase()
  // A failed match of the opener ends here too, as the fallback for written is no known name.
  if (!NAMES.has(name)) return undefined
  let last = line
  while (last + 1 < scanner.lineCount && QUOTED.test(scanner.lineText(last + 1))) last++
  scanner.tick(last - line)
  // Without a sign, fold stays undefined and is left out of the meta.
  const fold = sign === '+' ? 'open' : sign === '-' ? 'closed' : undefined
  return island('callout', start, scanner.contentEnd(last), { name, ...(fold && { fold }) })
}
