interface TemplateVariable {
  /** The whole token, with its braces. */
  readonly raw: string
  readonly name: string
  readonly section?: SectionMark
  readonly start: number
  readonly end: number
}

/** `open` for `{{#name}}`, `inverse` for `{{^name}}`, `close` for `{{/name}}`. */
export type SectionMark = 'open' | 'inverse' | 'close'

const MARKS: Readonly<Record<string, SectionMark>> = { '#': 'open', '^': 'inverse', '/': 'close' }
const SECTION_TAG = /^\{\{([#^/])([^\s{}#^/][^\s{}]*)\}\}$/

export function parseSectionTag(text: string): { readonly mark: SectionMark; readonly name: string } | null {
  const [, sign = '', name = ''] = SECTION_TAG.exec(text) ?? []
  const mark = MARKS[sign]
  return mark ? { mark, name } : null
}

export const isTemplateComment = (text: string): boolean => text.startsWith('{{!')

/** The variables and section tags of a template, in their order. Comments and partials are none. */
export function findTemplateVariables(text: string): TemplateVariable[] {
  return tokensIn(text).flatMap(({ raw, start }) => {
    const inside = raw.slice(2, -2)
    if (isTemplateComment(raw) || inside.startsWith('<')) return []
    const place = { start, end: start + raw.length }
    const section = parseSectionTag(raw)
    if (section) return [{ raw, name: section.name, section: section.mark, ...place }]
    const name = inside.trim()
    return name === '' || /^[#^/]/.test(name) ? [] : [{ raw, name, ...place }]
  })
}

/** Two braces, anything without a closing one, and two closing braces. */
function tokensIn(text: string) {
  const tokens: { raw: string; start: number }[] = []
  for (let start = text.indexOf('{{'); start !== -1; ) {
    const close = text.indexOf('}', start + 2)
    if (close === -1) break
    const isToken = close > start + 2 && text[close + 1] === '}'
    if (isToken) tokens.push({ raw: text.slice(start, close + 2), start })
    // Every pair of braces before this closing one would have met it too.
    start = text.indexOf('{{', isToken ? close + 2 : close + 1)
  }
  return tokens
}
