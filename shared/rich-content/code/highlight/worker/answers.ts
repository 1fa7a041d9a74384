import { messageOf } from '@quendal/kit/message-of'
import { ShikiStreamTokenizer } from '@shikijs/stream'
import { PLAIN_TEXT } from '../plain-text'
import { getHighlighter, loadCodeTheme } from './highlighter'
import type { HighlightAnswer, HighlightRequest, HighlightResult } from './requests'

/** The tokenizer reads the open line again at every piece of it, so minified code would take it very long. */
const LONGEST_COLOURED_LINE = 5000

/**
 * A line that takes longer is left half read, and spoils the colours of all that follow. The usual half second is too
 * short for the first line of a language: its patterns are compiled on the way.
 */
const LONGEST_LINE_MS = 5000

const MOST_TEXTS = 32

/** The last read stand last. A text that was dropped begins anew when it grows. */
const texts = new Map<number, ShikiStreamTokenizer>()

function keep(text: number, tokenizer: ShikiStreamTokenizer): void {
  texts.delete(text)
  texts.set(text, tokenizer)
  for (const oldest of texts.keys()) {
    if (texts.size <= MOST_TEXTS) break
    texts.delete(oldest)
  }
}

async function resultOf(request: HighlightRequest): Promise<HighlightResult> {
  const { text } = request
  if (request.ask === 'read') {
    const tokenizer = texts.get(text)
    if (!tokenizer) return { at: 'unknown' }
    keep(text, tokenizer)
    const { stable, unstable } = await tokenizer.enqueue(request.slice)
    // The page keeps them.
    tokenizer.tokensStable = []
    return { at: 'read', stable, unstable }
  }
  const { language, theme, grammar } = request
  const highlighter = await getHighlighter()
  if (grammar) await highlighter.loadLanguage([...grammar])
  else if (language !== PLAIN_TEXT && !highlighter.getLoadedLanguages().includes(language)) return { at: 'unknown' }
  const themes = await loadCodeTheme(highlighter, theme)
  const tokenizer = new ShikiStreamTokenizer({
    highlighter,
    lang: language,
    themes: { ...themes },
    defaultColor: false,
    tokenizeMaxLineLength: LONGEST_COLOURED_LINE,
    tokenizeTimeLimit: LONGEST_LINE_MS,
  })
  keep(text, tokenizer)
  const { light, dark } = themes
  return { at: 'started', background: { light: highlighter.getTheme(light).bg, dark: highlighter.getTheme(dark).bg } }
}

export async function answer(request: HighlightRequest, tell: (answer: HighlightAnswer) => void): Promise<void> {
  tell({ at: 'begun' })
  try {
    tell(await resultOf(request))
  } catch (failure) {
    tell({ at: 'failed', message: messageOf(failure) })
  }
}
