// The one highlighter of the page. This module brings the library along, so views load it when they first need it.
import { loadChunk } from '@quendal/kit/chunk-loading'
import { createHighlighterCore, type HighlighterCore } from 'shiki/core'
import { createJavaScriptRegexEngine } from 'shiki/engine/javascript'
import darkPlus from 'shiki/themes/dark-plus.mjs'
import lightPlus from 'shiki/themes/light-plus.mjs'
import { grammarLoader, PLAIN_TEXT } from './languages'
import { ownTheme, themePairOf } from './themes'

/** Keeps each load while it runs and once it has succeeded. A failed one is forgotten, so that the next call tries again. */
function keptLoads<Loaded>() {
  const loads = new Map<string, Promise<Loaded>>()
  return (key: string, load: () => Promise<Loaded>): Promise<Loaded> => {
    const kept = loads.get(key)
    if (kept) return kept
    const started = load()
    loads.set(key, started)
    started.catch(() => loads.delete(key))
    return started
  }
}

const highlighters = keptLoads<HighlighterCore>()
const grammars = keptLoads<void>()
const themes = keptLoads<void>()

export function getHighlighter(): Promise<HighlighterCore> {
  return highlighters('', () =>
    createHighlighterCore({
      // It skips a pattern that this engine cannot read, where it would else refuse the whole grammar.
      engine: createJavaScriptRegexEngine({ forgiving: true }),
      themes: [ownTheme(lightPlus, 'light'), ownTheme(darkPlus, 'dark')],
      langs: [],
    }),
  )
}

/** Loads the grammar on its first use. A language without one is left alone. */
export async function ensureLanguage(highlighter: HighlighterCore, id: string): Promise<void> {
  const loader = grammarLoader(id)
  if (id === PLAIN_TEXT || !loader || highlighter.getLoadedLanguages().includes(id)) return
  await grammars(id, async () => highlighter.loadLanguage(await loader()))
}

/** Colours that are too faint on their theme's own ground. */
const READABLE_COLORS = { light: { '#e36209': '#bc4c00' }, dark: { '#6a737d': '#959da5' } }

/** The light and the dark theme of a code theme, both loaded. */
export async function loadCodeTheme(highlighter: HighlighterCore, id: string) {
  const pair = themePairOf(id)
  if (id === 'github') {
    await themes(id, async () => {
      const [light, dark] = await Promise.all([
        loadChunk(() => import('shiki/themes/github-light.mjs')),
        loadChunk(() => import('shiki/themes/github-dark.mjs')),
      ])
      await highlighter.loadTheme(
        { ...light.default, colorReplacements: READABLE_COLORS.light },
        { ...dark.default, colorReplacements: READABLE_COLORS.dark },
      )
    })
  }
  return pair
}
