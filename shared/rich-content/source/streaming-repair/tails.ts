// Readers for the end of a text that is still arriving. They run at each new piece, so each reads the text once.

/** Without the spaces and tabs at its end. Patterns look at each run of them from every character. */
export function trimTrailingBlanks(text: string): string {
  let end = text.length
  while (text[end - 1] === ' ' || text[end - 1] === '\t') end--
  return text.slice(0, end)
}

const isBlank = (char: string | undefined) => char === ' ' || char === '\t'

/** 1 to 6 for a line that begins a heading with `#`, else -1. */
export function atxHeadingLevel(line: string): number {
  let level = 0
  while (line[level] === '#') level++
  return level >= 1 && level <= 6 && isBlank(line[level]) ? level : -1
}

const HEADING_ID = /^[\p{L}\p{N}_:.-]+$/u

/** The id that a heading's text ends with, as in `Costs {#costs}`, and where it starts with the blanks before it. */
export function trailingHeadingId(heading: string): { readonly index: number; readonly id: string } | undefined {
  const text = trimTrailingBlanks(heading)
  const opener = text.lastIndexOf('{#')
  if (opener === -1 || !text.endsWith('}')) return undefined
  const id = text.slice(opener + 2, -1)
  return HEADING_ID.test(id) ? { index: trimTrailingBlanks(text.slice(0, opener)).length, id } : undefined
}

const LINE_BREAK = /[\n\r\u2028\u2029]/

/** A heading's line without the id that is still being written; nothing when there is nothing to cut. */
export function stripPendingHeadingId(line: string): string | undefined {
  const level = atxHeadingLevel(line)
  if (level === -1) return undefined
  const textStart = level + 1
  const from = Math.max(line.lastIndexOf('}') + 1, line.lastIndexOf('\n') + 1, textStart)
  const opener = line.indexOf('{#', from)
  if (opener === -1) return undefined
  const cut = Math.max(trimTrailingBlanks(line.slice(0, opener)).length, textStart)
  return LINE_BREAK.test(line.slice(textStart, cut)) ? undefined : line.slice(0, cut)
}

/** Finds the next of some characters at or after a place; -1 when none comes. Rising questions cost one pass in all. */
function nextIndexOfAny(text: string, characters: string): (from: number) => number {
  let asked = 0
  let answer: number | undefined
  return (from) => {
    if (answer !== undefined && from >= asked && (answer === -1 || answer >= from)) return answer
    asked = from
    let at = from
    while (at < text.length && !characters.includes(text[at] ?? '')) at++
    answer = at < text.length ? at : -1
    return answer
  }
}

interface ReferenceLink {
  readonly whole: string
  /** `!` for a picture. */
  readonly bang: string
  readonly label: string
  readonly reference: string
  readonly start: number
}

/** The text with other words for each `[label][reference]`. */
export function rewriteFullReferenceLinks(text: string, rewrite: (link: ReferenceLink) => string): string {
  if (!text.includes('][')) return text
  const nextEnd = nextIndexOfAny(text, ']\n')
  const parts: string[] = []
  let copied = 0
  let opener = text.indexOf('[')
  while (opener !== -1) {
    const labelEnd = nextEnd(opener + 1)
    if (labelEnd === -1) break
    let next = Math.max(opener + 1, text[labelEnd] === ']' ? labelEnd : opener + 1)
    if (text[labelEnd] === ']' && text[labelEnd + 1] === '[') {
      const end = nextEnd(labelEnd + 2)
      if (end > labelEnd + 2 && text[end] === ']') {
        const start = opener > copied && text[opener - 1] === '!' ? opener - 1 : opener
        const whole = text.slice(start, end + 1)
        const label = text.slice(opener + 1, labelEnd)
        const reference = text.slice(labelEnd + 2, end)
        parts.push(
          text.slice(copied, start),
          rewrite({ whole, bang: text.slice(start, opener), label, reference, start }),
        )
        copied = end + 1
        next = copied
      }
    }
    opener = text.indexOf('[', next)
  }
  return parts.join('') + text.slice(copied)
}

interface BracketTail {
  /** Where it starts. */
  readonly index: number
  readonly whole: string
  /** `!` for a picture. */
  readonly bang: string
  readonly label: string
  /** What of the reference has come, with its bracket. */
  readonly reference?: string
}

/** The `[label]` or `[label][refer` that the text ends with. */
export function trailingBracketTail(text: string): BracketTail | undefined {
  let close = text.length - 1
  if (text[close] !== ']') {
    close = Math.max(text.lastIndexOf(']'), text.lastIndexOf('\n'))
    if (text[close] !== ']' || text[close + 1] !== '[') return undefined
  }
  const before = close === 0 ? -1 : Math.max(text.lastIndexOf(']', close - 1), text.lastIndexOf('\n', close - 1))
  for (let at = before + 1; at < close; at++) {
    if (at > 0 && text[at - 1] === ']') continue
    const isPicture = text[at] === '!' && text[at + 1] === '[' && at + 1 < close
    if (!isPicture && text[at] !== '[') continue
    const reference = text.slice(close + 1)
    return {
      index: at,
      whole: text.slice(at),
      bang: isPicture ? '!' : '',
      label: text.slice(at + (isPicture ? 2 : 1), close),
      ...(reference !== '' && { reference }),
    }
  }
  return undefined
}
