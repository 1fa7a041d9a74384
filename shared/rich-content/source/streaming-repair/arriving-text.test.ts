/*
 * Cuts one text that holds many constructs after each of its characters, repairs and reads each
 * cut, and looks for signs of markdown left among the visible words. Engines are loaded
 * beforehand, and each reading gets the tree of the one before, as in a text that grows.
 */
import { loadEmojiEngine } from '@quendal/rich-content/late-engines/emoji/emoji-engine'
import { loadMathEngine } from '@quendal/rich-content/late-engines/math/math-engine'
import { rawHtmlEngine } from '@quendal/rich-content/late-engines/raw-html/raw-html-engine'
import { readMarkdown } from '@quendal/rich-content/testing/elements'
import { EVERY_CONSTRUCT } from '@quendal/rich-content/testing/every-construct'
import type { Nodes, Root } from 'hast'
import { expect, test } from 'vitest'
import { repairStreamingMarkdown } from './repair-streaming-markdown'

const SIGN = /\*|==|~|\^|`|\[|\]|::|!!!|\{|\}|<|>|\||\$(?!\d)|\\|@(?:fig|tbl|eq|sec)(?!:tram)/

/** Words, without code, formulas and variables, which may hold any sign. */
function wordsOf(node: Nodes): string {
  if (node.type === 'text') return node.value
  // The root isn't an element but has children, so it is walked; a comment has none and gives no
  // words.
  if (node.type !== 'element') return 'children' in node ? node.children.map(wordsOf).join('') : ''
  const isCode = ['pre', 'code', 'math', 'orvek-variable', 'orvek-markup-root'].includes(node.tagName)
  return isCode ? '' : node.children.map(wordsOf).join('')
}

test('wherever a text is cut, no half-written mark shows', async () => {
  await Promise.all([loadEmojiEngine(), loadMathEngine(), rawHtmlEngine.load()])
  let earlier: Root | undefined
  const shown: string[] = []
  for (let end = 1; end <= EVERY_CONSTRUCT.length; end++) {
    const cut = EVERY_CONSTRUCT.slice(0, end)
    earlier = readMarkdown(repairStreamingMarkdown(cut), { earlier })
    const words = wordsOf(earlier)
    const at = words.search(SIGN)
    // Finds are collected instead of ending the loop, so one failure lists the end of each cut
    // that showed a sign.
    if (at !== -1)
      shown.push(`${JSON.stringify(cut.slice(-30))} shows ${JSON.stringify(words.slice(at - 10, at + 10))}`)
  }
  expect(shown).toEqual([])
})
