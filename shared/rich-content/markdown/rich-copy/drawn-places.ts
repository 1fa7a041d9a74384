import { linkWordsInstead } from '@quendal/rich-content/copy/link-words'
import type { Nodes, Root } from 'hast'
import { urlTransformFor } from '../address-rules'
import { finishHtml } from '../finish-html'
import rawHtmlPasses from '../late-engines/raw-html/raw-html-passes'
import { asRoot, copyNode, type MarkdownNode } from '../markdown-tree'
import { nodeText } from '../node-text'
import { processorFor } from '../parse-markdown'
import { pipelineFor } from '../presets'
import { markupRoots } from '../syntax/markup-roots'
import { joined, type Place, placeOf } from './places'

/** The steps by which answers are drawn. What an engine draws that loads late, such as a formula, stays as it is written. */
export const ANSWER = pipelineFor('chat', { math: true, rawHtml: true, personWords: false, answerLines: false }, null)
export const answerProcessor = processorFor({
  markdownSteps: ANSWER.markdownSteps,
  htmlSteps: [markupRoots, () => rawHtmlPasses.safe],
})
const urlTransform = urlTransformFor({ dataImages: true, personWords: false })

interface DrawnPlaces {
  /** Where all stands of which something is drawn. */
  readonly places: readonly Place[]
  /** What has a view of its own, such as a page. */
  readonly whole: readonly Place[]
  /** What is drawn in one piece, such as the caption of a picture. */
  readonly words: ReadonlySet<string>
  /** By its start, each link whose words name another address, as it is to be written. */
  readonly honestLinks: ReadonlyMap<number, string>
}

/** They are seen even without anything in them. */
const SEEN_EMPTY = new Set(['br', 'code', 'hr', 'img', 'input'])

/** What answers draw of these blocks of the text. */
export function drawnPlaces(blocks: readonly MarkdownNode[], source: string): DrawnPlaces {
  const drawn: Place[] = []
  const whole: Place[] = []
  const words = new Set<string>()
  const honestLinks = new Map<number, string>()

  /** Whether anything is drawn. Of a node whose parts have no places, all is. */
  function note(node: Nodes): boolean {
    const ownCount = drawn.length
    // A blank that doesn't break is a gap that somebody wants.
    let isDrawn = node.type === 'text' && /[^ \t\r\n]/.test(node.value)
    if (node.type === 'text') words.add(node.value.trim())
    if (node.type === 'element') {
      isDrawn = SEEN_EMPTY.has(node.tagName) || node.tagName.startsWith('orvek-')
      const { href } = node.properties
      const instead = node.tagName === 'a' && href ? linkWordsInstead(nodeText(node), String(href)) : undefined
      if (instead !== undefined && node.position) {
        honestLinks.set(placeOf(node).start, `[${instead.replace(/[\\`*_[\]<>~$]/g, '\\$&')}](<${href}>)`)
      }
      if (node.tagName === 'orvek-tab') words.add(String(node.properties.dataLabel))
    }
    if ('children' in node) for (const child of node.children) isDrawn = note(child) || isDrawn
    if (isDrawn && node.position && drawn.length === ownCount) drawn.push(placeOf(node))
    if (node.type === 'element' && node.tagName === 'orvek-markup-root') whole.push(placeOf(node))
    return isDrawn
  }

  function draw(some: readonly MarkdownNode[]): void {
    try {
      const tree = asRoot({ type: 'root', children: some.map(copyNode) })
      const html = answerProcessor.runSync(tree, { value: source, data: {} }) as Root
      note(finishHtml(html, { source, urlTransform, refusedLinksAsSource: false }))
    } catch {
      const half = some.length >> 1
      if (half > 0) {
        draw(some.slice(0, half))
        draw(some.slice(half))
      } else {
        // What nests too deep shows as it is written.
        const places = some.map(placeOf)
        drawn.push(...places)
        whole.push(...places)
      }
    }
  }
  draw(blocks)
  return { places: drawn, whole: joined(whole), words, honestLinks }
}
