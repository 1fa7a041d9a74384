// The one highlighter of the page, in its worker.
import { createHighlighterCore, type HighlighterCore } from 'shiki/core'
import { createJavaScriptRegexEngine } from 'shiki/engine/javascript'
import darkPlus from 'shiki/themes/dark-plus.mjs'
import lightPlus from 'shiki/themes/light-plus.mjs'
import { ownTheme, themePairOf } from '../themes'

let highlighter: Promise<HighlighterCore> | undefined

export function getHighlighter(): Promise<HighlighterCore> {
  highlighter ??= createHighlighterCore({
    // It skips a pattern that this engine cannot read, where it would else refuse the whole grammar.
    engine: createJavaScriptRegexEngine({ forgiving: true }),
    themes: [ownTheme(lightPlus, 'light'), ownTheme(darkPlus, 'dark')],
    langs: [],
  })
  return highlighter
}

/** Colours that are too faint on their theme's own ground. */
const READABLE_COLORS = { light: { '#e36209': '#bc4c00' }, dark: { '#6a737d': '#959da5' } }

/** The light and the dark theme of a code theme, both loaded. */
export async function loadCodeTheme(highlighter: HighlighterCore, id: string) {
  const pair = themePairOf(id)
  if (id === 'github' && !highlighter.getLoadedThemes().includes(pair.dark)) {
    const [light, dark] = await Promise.all([
      import('shiki/themes/github-light.mjs'),
      import('shiki/themes/github-dark.mjs'),
    ])
    await highlighter.loadTheme(
      { ...light.default, colorReplacements: READABLE_COLORS.light },
      { ...dark.default, colorReplacements: READABLE_COLORS.dark },
    )
  }
  return pair
}
