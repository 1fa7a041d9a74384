import { SEQUENCE_KEYWORD } from '../../source/as-meant'
import { mapBodyLines } from '../../source/front-matter'

export function closeFragments(source: string): string {
  const opened = source.match(/^[ \t]*(?:alt|opt|loop|par|par_over|critical|break|rect|box)\b/gm)?.length ?? 0
  const closed = source.match(/^[ \t]*end[ \t]*$/gm)?.length ?? 0
  return source + '\nend'.repeat(Math.max(0, opened - closed))
}

const SILENT_MESSAGE = new RegExp(
  `^\\s*(?!${SEQUENCE_KEYWORD.source})[^:\\s][^:]*?--?(?:>>?|[x)])\\s*[+-]?\\s*[^:\\s>][^:>]*$`,
  'i',
)

/** A message may say nothing, but not without its colon. */
export const withColon = (line: string): string => (SILENT_MESSAGE.test(line) ? `${line.trimEnd()}: ` : line)

const ACTIVATION = /^\s*(de)?activate\s+(.*\S)/
/** The sign behind a message's arrow begins or ends an activation. */
const SIGNED_ARROW = /--?(?:>>?|[x)])\s?([+-])/

/** Without the ends of activations that never began, or that had ended in another branch. */
export function withoutLostDeactivations(source: string): string {
  const active = new Map<string, number>()
  const change = (name: string, by: 1 | -1): boolean => {
    const count = (active.get(name) ?? 0) + by
    if (count < 0) return false
    active.set(name, count)
    return true
  }
  return mapBodyLines(source, (line) => {
    const [, ends, name] = ACTIVATION.exec(line) ?? []
    if (name) return change(name, ends ? -1 : 1) ? line : ''
    const message = line.slice(0, line.indexOf(':') + 1)
    const arrow = SIGNED_ARROW.exec(message)
    if (!arrow) return line
    const sign = arrow.index + arrow[0].length - 1
    if (arrow[1] === '+') change(message.slice(sign + 1, -1).trim(), 1)
    else if (!change(message.slice(0, arrow.index).replace('<<', '').trim(), -1)) {
      return line.slice(0, sign) + line.slice(sign + 1)
    }
    return line
  })
}
