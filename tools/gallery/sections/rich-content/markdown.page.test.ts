/*
 * Checks the 'markdown' and 'test-suites' sections of the gallery, once the markdown core with
 * math, the emoji engine and the raw HTML engine have loaded.
 */
import { loadEmojiEngine } from '@quendal/rich-content/late-engines/emoji/emoji-engine'
import { rawHtmlEngine } from '@quendal/rich-content/late-engines/raw-html/raw-html-engine'
import { preloadMarkdownCore } from '@quendal/rich-content/markdown-core'
import { checkSections } from '../../testing/check-sections'

// What isn't drawn yet has no problems to find.
await Promise.all([preloadMarkdownCore({ math: true }), loadEmojiEngine(), rawHtmlEngine.load()])
await checkSections(({ id }) => id === 'markdown' || id === 'test-suites')
