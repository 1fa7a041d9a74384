import { replaceOutsideLabels } from '../labels'

/** `A -- no -- C`: the second half of a line without a head has three dashes. */
export const withWholeLinks = (line: string): string =>
  line.replace(/(?<![-<ox])(--[ \t]+[^-=.|"[\](){}<>]+)--(?=[ \t])/g, '$1---')

export const withoutEmptyLabels = (line: string): string =>
  replaceOutsideLabels(line, /(?<=\w)(?:\[\]|\(\)|\{\})/g, () => '')

/** How the renderer says which lines there are. */
const MISSING_LINK = /^[^\n]*linkStyle \d+ refers to a link that does not exist: there (?:is|are) (no|\d+) links?/

/** Without the styles of lines that aren't there. Only the renderer knows how many there are. */
export function withoutLostLinkStyles(source: string, error: string | undefined): string {
  const count = MISSING_LINK.exec(error ?? '')?.[1]
  if (count === undefined) return source
  const known = count === 'no' ? 0 : Number(count)
  return source.replace(
    /^([ \t]*linkStyle[ \t]+)([\d, \t]*\d)(.*)(?:\n|$)/gm,
    (line, start, numbers: string, style) => {
      const kept = numbers.split(',').filter((number) => Number(number) < known)
      if (kept.length === numbers.split(',').length) return line
      return kept.length > 0 ? `${start}${kept.map((number) => number.trim()).join(',')}${style}\n` : ''
    },
  )
}

/** `A --> B, C` leads to both. */
export const withJoinedTargets = (line: string): string =>
  line.replace(/^([^"[\](){}|,]*-->\s*)(\w+(?:\s*,\s*\w+)+)(?=\s*;?\s*$)/, (_, start: string, names: string) => {
    return start + names.split(/\s*,\s*/).join(' & ')
  })
