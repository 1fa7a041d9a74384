/** The styles of a character, as bits: bold italic text has two. */
export const STYLE = { bold: 1, italic: 2, code: 4, strike: 8, link: 16 } as const

/** Neighbouring characters that look alike. */
interface InlineSpan {
  /** Where it begins in the line. */
  start: number
  text: string
  style: number
  isTinted: boolean
}

/** Longer lines are drawn without styles, as looking for them would take too long. */
const MAX_STYLED_LENGTH = 2000
const ESCAPED = /\\[!-/:-@[-`{-~]/g
/** Stands for an escaped character, which can be no part of a marker. */
const NO_MARKER = '\ue000'

const MARKED = new RegExp(
  [
    '(?<!`)(?<ticks>`+)(?:[^`]|[^`].*?[^`])\\k<ticks>(?!`)',
    '(?<three>\\*{3}|_{3})(?=\\S).*?\\S\\k<three>',
    '(?<two>\\*{2}|_{2})(?=\\S).*?\\S\\k<two>',
    '(?<strike>~~)(?=\\S).*?\\S~~',
    '(?<link>!?\\[)(?<label>[^\\]]+)\\]\\([^)\\s]*(?:\\s*"[^"]*")?\\)',
    '(?<star>\\*)(?:[^\\s*]|[^\\s*].*?[^\\s*])\\*',
    '(?<![A-Za-z0-9])(?<line>_)(?:[^\\s_]|[^\\s_].*?[^\\s_])_(?![A-Za-z0-9])',
  ].join('|'),
  'g',
)

/**
 * The text after the line's prefix as it reads, without its markers. A marker that changed tints the text it marks,
 * since it can't be seen itself.
 */
export function inlineSpans(line: string, prefix: number, tinted: readonly boolean[]): InlineSpan[] {
  const characters = Array.from({ length: line.length }, (_, index) => ({
    style: 0,
    isHidden: false,
    isTinted: tinted[index] ?? false,
  }))

  function markStyles(text: string, offset: number): void {
    for (const match of text.matchAll(MARKED)) {
      const { style, before, after } = readMarker(match)
      const start = offset + match.index
      const end = start + match[0].length
      const content = characters.slice(start + before, end - after)
      const markers = [...characters.slice(start, start + before), ...characters.slice(end - after, end)]
      const isMarkerTinted = markers.some(({ isTinted }) => isTinted)
      for (const marker of markers) marker.isHidden = true
      for (const character of content) {
        character.style |= style
        character.isTinted ||= isMarkerTinted
        // In code, a backslash is a character like any other.
        if (style === STYLE.code) character.isHidden = false
      }
      if (style !== STYLE.code) markStyles(match[0].slice(before, match[0].length - after), start + before)
    }
  }

  if (line.length <= MAX_STYLED_LENGTH) {
    const text = line.slice(prefix).replace(ESCAPED, (_, index: number) => {
      const backslash = characters[prefix + index]
      if (backslash) backslash.isHidden = true
      return NO_MARKER + NO_MARKER
    })
    markStyles(text, prefix)
  }

  const spans: InlineSpan[] = []
  characters.forEach(({ style, isHidden, isTinted }, index) => {
    if (index < prefix || isHidden) return
    const last = spans.at(-1)
    const text = line.charAt(index)
    if (last?.style === style && last.isTinted === isTinted) last.text += text
    else spans.push({ start: index, text, style, isTinted })
  })
  return spans
}

/** The style of what a match marks, and how many characters before and after it are only markers. */
function readMarker({ 0: whole, groups = {} }: RegExpExecArray): { style: number; before: number; after: number } {
  const { ticks, three, two, strike, link, label } = groups
  const around = (style: number, marker: string) => ({ style, before: marker.length, after: marker.length })
  if (ticks) return around(STYLE.code, ticks)
  if (three) return around(STYLE.bold | STYLE.italic, three)
  if (two) return around(STYLE.bold, two)
  if (strike) return around(STYLE.strike, strike)
  if (link && label) {
    // Of a picture, only its words are left.
    const style = link === '[' ? STYLE.link : 0
    return { style, before: link.length, after: whole.length - link.length - label.length }
  }
  return around(STYLE.italic, '*')
}
