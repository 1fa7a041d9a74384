import type { ThemedToken } from 'shiki/types'

/** A piece of a line in one look. */
export interface CodeToken {
  readonly content: string
  readonly light?: string
  readonly dark?: string
  readonly fontStyle?: number
}

export type CodeLine = readonly CodeToken[]

export const FONT_STYLE = { italic: 1, bold: 2, underline: 4 } as const

function codeToken({ content, color, htmlStyle }: ThemedToken): CodeToken {
  // With two themes, all colours stand here.
  const style: Readonly<Record<string, string | undefined>> = htmlStyle ?? {}
  const fontStyle =
    (style['--shiki-light-font-style'] === 'italic' ? FONT_STYLE.italic : 0) |
    (style['--shiki-light-font-weight'] === 'bold' ? FONT_STYLE.bold : 0) |
    (style['--shiki-light-text-decoration']?.includes('underline') ? FONT_STYLE.underline : 0)
  const light = style['--shiki-light'] ?? color
  const dark = style['--shiki-dark'] ?? color
  return { content, ...(light && { light }), ...(dark && { dark }), ...(fontStyle && { fontStyle }) }
}

/**
 * Gathers tokens as they come. A line that has ended keeps its identity from then on, so that a view of a growing text
 * draws only what has changed.
 */
export class TokenLines {
  readonly #ended: CodeLine[] = []
  readonly #settled: CodeToken[] = []
  #open: readonly CodeToken[] = []

  /** `stable` tokens are there for good; `unstable` ones are replaced at the next call. */
  add(stable: readonly ThemedToken[], unstable: readonly ThemedToken[]): void {
    for (const token of stable) {
      if (token.content === '\n') this.#ended.push(this.#settled.splice(0))
      else if (token.content !== '') this.#settled.push(codeToken(token))
    }
    this.#open = unstable.filter(({ content }) => content !== '').map(codeToken)
  }

  lines(): CodeLine[] {
    return [...this.#ended, [...this.#settled, ...this.#open]]
  }
}
