// One text's way through the highlighter: in slices, so that a long text never holds up the page, and only once, so
// that a text that grows costs no more than one that is there at once.
import { ShikiStreamTokenizer } from '@shikijs/stream'
import { cachedHighlight, cacheHighlight } from './cache'
import { ensureLanguage, getHighlighter, loadCodeTheme } from './highlighter'
import { resolveHighlightLanguage } from './languages'
import { type CodeLine, TokenLines } from './token-lines'

const LINES_A_SLICE = 40
const BUDGET_MS = 8

/** A view goes through all its lines for each result, so a long text shows its next one when a quarter has been added. */
const GROWTH_SHOWN = 1.25

/** The tokenizer reads the open line again at every piece of it, so that minified code would freeze the page. */
const LONGEST_COLOURED_LINE = 5000

/**
 * A line that takes longer is left half read, and spoils the colours of all that follow. The usual half second is too
 * short for the first line of a language: its patterns are compiled on the way.
 */
const LONGEST_LINE_MS = 5000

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

interface Tokenizing {
  readonly tokenizer: ShikiStreamTokenizer
  readonly language: string
  readonly theme: string
  readonly gathered: TokenLines
  /** The text fed so far. */
  consumed: string
}

/** Ends a turn of work, so that input and painting have theirs. */
const pause = () => new Promise((resolve) => setTimeout(resolve))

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
      throw failure
    }
  }

  async #highlight(
    { code, language: named, theme }: HighlightRequest,
    isOutdated: () => boolean,
    publish: (highlight: Highlight) => void,
  ): Promise<void> {
    const highlighter = await getHighlighter()
    const language = resolveHighlightLanguage(named)
    await ensureLanguage(highlighter, language)
    const themes = await loadCodeTheme(highlighter, theme)
    if (isOutdated()) return

    const isGrowth =
      this.#state?.language === language && this.#state.theme === theme && code.startsWith(this.#state.consumed)
    if (!this.#state || !isGrowth) {
      this.#cacheEntry = undefined
      this.#state = {
        tokenizer: new ShikiStreamTokenizer({
          highlighter,
          lang: language,
          themes: { ...themes },
          defaultColor: false,
          tokenizeMaxLineLength: LONGEST_COLOURED_LINE,
          tokenizeTimeLimit: LONGEST_LINE_MS,
        }),
        language,
        theme,
        gathered: new TokenLines(),
        consumed: '',
      }
    }
    const state = this.#state
    const background = { light: highlighter.getTheme(themes.light).bg, dark: highlighter.getTheme(themes.dark).bg }

    const cached = state.consumed === '' ? cachedHighlight(theme, language, code) : undefined
    if (cached) return publish({ lines: cached, background, source: code })

    const publishSoFar = () => {
      const lines = state.gathered.lines()
      publish({ lines, background, source: state.consumed })
      return lines
    }
    let budgetStart = performance.now()
    let nextShown = 0
    while (state.consumed.length < code.length) {
      const slice = nextSlice(code, state.consumed.length)
      const { stable, unstable } = await state.tokenizer.enqueue(slice)
      state.gathered.add(stable, unstable)
      state.consumed += slice
      if (state.consumed.length < code.length && performance.now() - budgetStart > BUDGET_MS) {
        if (isOutdated()) return
        if (state.consumed.length >= nextShown) {
          publishSoFar()
          nextShown = state.consumed.length * GROWTH_SHOWN
        }
        await pause()
        if (isOutdated()) return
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
