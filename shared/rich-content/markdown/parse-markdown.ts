import type { Nodes, Root } from 'hast'
import remarkParse from 'remark-parse'
import { type PluggableList, type Processor, unified } from 'unified'
import type { UrlTransform } from './address-rules'
import { finishHtml } from './finish-html'
import { blocksOf, type GrowingText, parseInPieces } from './growing-text'
import { enginesKey } from './late-engines/engines-key'
import { isPending, type ParseFile } from './late-engines/parse-data'
import { withoutLongCode } from './long-code'
import { asNode, asRoot, copyNode, type MarkdownNode, placeOf } from './markdown-tree'
import type { Pipeline } from './presets'
import { toHtmlTree } from './to-html-tree'

type MarkdownProcessor = Processor

const processors = new WeakMap<PluggableList, WeakMap<PluggableList, MarkdownProcessor>>()

/** One processor for the same lists of steps. */
export function processorFor({ markdownSteps, htmlSteps }: Pick<Pipeline, 'markdownSteps' | 'htmlSteps'>) {
  const ofMarkdown = processors.get(markdownSteps) ?? new WeakMap<PluggableList, MarkdownProcessor>()
  processors.set(markdownSteps, ofMarkdown)
  let processor = ofMarkdown.get(htmlSteps)
  if (!processor) {
    processor = unified()
      .use(remarkParse)
      .use(markdownSteps)
      .use(toHtmlTree)
      .use(htmlSteps)
      .freeze() as unknown as Processor
    ofMarkdown.set(htmlSteps, processor)
  }
  return processor
}

interface Parsed {
  readonly tree: Root
  /** Which engines had come, for a text that lacks one for good. */
  readonly engines: string | undefined
}

const MOST_TEXTS = 200

type KeptTexts = Map<string, Parsed>

const kept = new WeakMap<MarkdownProcessor, WeakMap<UrlTransform, KeptTexts>>()
/** What a tree was parsed from, so that a text that goes on is parsed from its end. */
const growing = new WeakMap<Root, Origin>()

interface Origin {
  /** Another one may read the same text otherwise. */
  readonly processor: MarkdownProcessor
  readonly text: GrowingText
  readonly key: string
}

/** How much work the parser has had on this page. */
export const parserWork = { texts: 0, characters: 0 }

function keptTexts(processor: MarkdownProcessor, urlTransform: UrlTransform): KeptTexts {
  const ofProcessor = kept.get(processor) ?? new WeakMap<UrlTransform, KeptTexts>()
  kept.set(processor, ofProcessor)
  const texts = ofProcessor.get(urlTransform) ?? new Map<string, Parsed>()
  ofProcessor.set(urlTransform, texts)
  return texts
}

const REFUSED_AS_SOURCE = '\u0001'

export interface ParseOptions {
  readonly refusedLinksAsSource?: boolean
  /** The tree of the same text when it was shorter. It is forgotten, and what of it still holds is taken over. */
  readonly earlier?: Root
}

/**
 * The elements of a text. Whoever draws them must not change them: other surfaces draw the same ones. It throws what a
 * step throws.
 */
export function parseMarkdownCached(
  processor: MarkdownProcessor,
  urlTransform: UrlTransform,
  source: string,
  { refusedLinksAsSource = false, earlier }: ParseOptions = {},
): Root {
  const texts = keptTexts(processor, urlTransform)
  const key = (refusedLinksAsSource ? REFUSED_AS_SOURCE : '') + source
  const known = texts.get(key)
  texts.delete(key)
  if (known && (known.engines === undefined || known.engines === enginesKey())) {
    texts.set(key, known)
    return known.tree
  }

  parserWork.texts++
  const origin = earlier && growing.get(earlier)
  const before = origin?.processor === processor ? origin : undefined
  const { text, blocks } = readBlocks(processor, source, before?.text)
  const file: ParseFile = { data: {} }
  const markdown: MarkdownNode = { type: 'root', children: blocks, position: placeOf(source) }
  const html = processor.runSync(asRoot(markdown), { value: source, ...file }) as Root
  const finished = finishHtml(html, { source, urlTransform, refusedLinksAsSource })
  const tree = earlier ? { ...finished, children: reuseEqual(earlier.children, finished.children) } : finished
  growing.set(tree, { processor, text, key })

  if (before && before.key !== key) texts.delete(before.key)
  if (!isPending(file)) texts.set(key, { tree, engines: file.data.drawnWithoutEngine ? enginesKey() : undefined })
  const oldest = texts.size > MOST_TEXTS ? texts.keys().next().value : undefined
  if (oldest !== undefined) texts.delete(oldest)
  return tree
}

/** The text's blocks before any step has changed them. */
export function readBlocks(processor: MarkdownProcessor, source: string, earlier?: GrowingText) {
  const parse = (part: string) => parsePart(processor, part)
  const short = withoutLongCode(source)
  if (short) {
    const text = parseInPieces(parse, short.text, earlier)
    const blocks = short.restore(blocksOf(text).map(copyNode))
    if (blocks) return { text, blocks }
  }
  const text = parseInPieces(parse, source, earlier)
  return { text, blocks: blocksOf(text).map(copyNode) }
}

function parsePart(processor: MarkdownProcessor, part: string): MarkdownNode {
  parserWork.characters += part.length
  return asNode(processor.parse(part) as Parameters<typeof asNode>[0])
}

/** The new nodes, with those of before in the place of equal ones: what is the same node isn't drawn again. */
function reuseEqual<Node extends Nodes>(before: readonly Node[], now: readonly Node[]): Node[] {
  return now.map((node, index) => {
    const other = before[index]
    return other && isSame(other, node) ? other : node
  })
}

/** Whether two pieces of a tree say the same. They are plain data. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (typeof one !== 'object' || typeof other !== 'object' || one === null || other === null) return false
  const keys = Object.keys(one)
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => isSame(one[key as keyof typeof one], other[key as keyof typeof other]))
  )
}
