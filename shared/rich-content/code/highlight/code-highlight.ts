// One text's way through the highlighter: in slices, so that a long text never holds up the page, and only once, so
// that a text that grows costs no more than one that is there at once.
import { cachedHighlight, cacheHighlight } from './cache'
import { CodeTokenizer, LostTextError } from './code-tokenizer'
import { resolveHighlightLanguage } from './languages'
import { type CodeLine, TokenLines } from './token-lines'

const LINES_A_SLICE = 40
/** What is read sooner is shown at once. */
const BUDGET_MS = 8

/** A view goes through all its lines for each result, so a long text shows its next one when a quarter has been added. */
const GROWTH_SHOWN = 1.25

export interface Highlight {
  readonly lines: readonly CodeLine[]
  readonly background?: { readonly light: string; readonly dark: string }
  /** The text that the lines were made from. */
  readonly source: string
}

export interface HighlightRequest {
  readonly code: string
  readonly language: string | undefined
  readonly theme: string
}

type Background = NonNullable<Highlight['background']>

/** Of each theme that was used. What is known already waits for no other text. */
const backgrounds = new Map<string, Background>()

interface Tokenizing {
  readonly tokenizer: CodeTokenizer
  readonly background: Background
  readonly gathered: TokenLines
}

/** What one view highlights, one text after another. */
export class CodeHighlight {
  #state: Tokenizing | undefined
  /** The entry of this view's text in the cache. It grows with the text. */
  #cacheEntry: string | undefined

  /** Publishes what is coloured so far, and in the end all. It stops where the request `isOutdated`. */
  async run(
    request: HighlightRequest,
    isOutdated: () => boolean,
    publish: (highlight: Highlight) => void,
  ): Promise<void> {
    try {
      await this.#highlight(request, isOutdated, publish)
    } catch (failure) {
      // A tokenizer that has failed in the middle of a slice no longer knows where it stands.
      this.#state = undefined
      if (!(failure instanceof LostTextError)) throw failure
      if (!isOutdated()) await this.run(request, isOutdated, publish)
    }
  }

  async #highlight(
    { code, language: named, theme }: HighlightRequest,
    isOutdated: () => boolean,
    publish: (highlight: Highlight) => void,
  ): Promise<void> {
    const language = resolveHighlightLanguage(named)
    const last = this.#state?.tokenizer
    const isGrowth = last?.language === language && last.theme === theme && code.startsWith(last.consumed)
    if (!this.#state || !isGrowth) {
      this.#cacheEntry = undefined
      this.#state = undefined
      const known = backgrounds.get(theme)
      const cached = known && cachedHighlight(theme, language, code)
      if (cached) return publish({ lines: cached, background: known, source: code })
      const [tokenizer, background] = await CodeTokenizer.start(language, theme)
      backgrounds.set(theme, background)
      this.#state = { tokenizer, background, gathered: new TokenLines() }
    }
    if (isOutdated()) return
    const { tokenizer, background, gathered } = this.#state

    const publishSoFar = () => {
      const lines = gathered.lines()
      publish({ lines, background, source: tokenizer.consumed })
      return lines
    }
    let budgetStart = performance.now()
    let nextShown = 0
    while (tokenizer.consumed.length < code.length) {
      const { stable, unstable } = await tokenizer.read(nextSlice(code, tokenizer.consumed.length))
      gathered.add(stable, unstable)
      if (tokenizer.consumed.length < code.length && performance.now() - budgetStart > BUDGET_MS) {
        if (isOutdated()) return
        if (tokenizer.consumed.length >= nextShown) {
          publishSoFar()
          nextShown = tokenizer.consumed.length * GROWTH_SHOWN
        }
        budgetStart = performance.now()
      }
    }
    if (isOutdated()) return
    this.#cacheEntry = cacheHighlight(theme, language, code, publishSoFar(), this.#cacheEntry)
  }
}

/** Up to the end of its 40th line, or of the text. */
function nextSlice(code: string, start: number): string {
  let end = start
  for (let line = 0; line < LINES_A_SLICE; line++) {
    end = code.indexOf('\n', end) + 1
    if (end === 0) return code.slice(start)
  }
  return code.slice(start, end)
}
