// Cuts an answer into its text and the blocks that have a view of their own. An answer that is still arriving is cut from
// its last finished block on.

import { jsonOf } from '@quendal/kit/unknown-value'
import { isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { ARTIFACT_TYPE_DEFS } from '@quendal/rich-content/artifacts/types'
import type { Block } from '@quendal/rich-content/block'
import { splitFencedCode } from '@quendal/rich-content/code-ranges'
import { indentWidth } from '@quendal/rich-content/indents'
import { classifyKindJsonStart } from '@quendal/rich-content/kind-json/read-kind'
import { type SourceBlock, scanContentSource } from '@quendal/rich-content/scanner'
import { parseXmlTag } from '@quendal/rich-content/xml-tag'
import { cutTables } from './cut-tables'

export interface ReplyPiece {
  /** Text has the type "text". */
  readonly block: Block
  /** Where the piece begins in the answer, and how it is written there. */
  readonly start: number
  readonly raw: string
  /** The content before links got their addresses, by which a person's changes are kept. */
  readonly written?: string
}

export interface SplitReply {
  readonly text: string
  readonly isStreaming: boolean
  readonly pieces: readonly ReplyPiece[]
  /** How many of the first pieces can't change any more, whatever else arrives. */
  readonly settled: number
}

/** Languages of code fences that name a type of block. */
const FENCES: ReadonlySet<string> = new Set([
  'orvek',
  ...ARTIFACT_TYPE_DEFS.flatMap(({ standaloneAliases }) => standaloneAliases),
])
const FENCE_NAMES: Readonly<Record<string, string>> = { mmd: 'mermaid' }
const JSON_FENCES = ['json', 'json5']
/** They are drawn as a grid. */
const GRID_FENCES = ['csv', 'tsv']

/** Most answers are text alone, and long ones are cut at every frame. */
const MAY_HOLD_BLOCKS = new RegExp(
  `(?:\`{3}|~{3})[ \\t]*(?:${[...FENCES, ...Object.keys(FENCE_NAMES), ...JSON_FENCES, ...GRID_FENCES].join('|')})|<artifact|__kind|\\|[ \\t]*:?-|-:?[ \\t]*\\|`,
  'i',
)

const CONTENTS = /^[ \t]*(?:\[\[?\s*toc\s*\]\]?|\\tableofcontents)[ \t]*$/im

/** A text with front matter or a table of contents. A rule further down makes none. */
export const isDocument = (text: string): boolean => /^---\r?\n/.test(text) || CONTENTS.test(text)

const ARTIFACT_END = /<\/artifact>\s*$/

/** Without the indent of the list item that the text stands in. */
function outdented(text: string, width: number): string {
  if (width === 0) return text
  const lines = text.split('\n')
  const end = lines.findIndex((line) => line.trim() !== '' && indentWidth(line) === 0)
  return lines
    .map((line, index) => (end === -1 || index < end ? line.replace(new RegExp(`^[ \\t]{1,${width}}`), '') : line))
    .join('\n')
}

function fenceBlock(raw: string): Block | undefined {
  const fence = splitFencedCode(outdented(raw, indentWidth(raw)).trim())
  if (!fence) return undefined
  const { body: content, opener } = fence
  const language = opener.lang.toLowerCase()
  const type = FENCE_NAMES[language] ?? language
  if (FENCES.has(type)) return { type, content }
  if (GRID_FENCES.includes(language)) return { type: 'code', language, content }
  // Until its first key has come, nobody can tell what the JSON is.
  const isKind = JSON_FENCES.includes(language) && classifyKindJsonStart(content) !== 'not_kind'
  return isKind ? { type: 'code', language, content } : undefined
}

/** Some name the type as web servers do: "text/markdown", "image/svg+xml". */
const withoutMedia = (type: string): string => type.replace(/^[a-z]+\/(?:.*\.)?(?:x-)?/, '').replace(/\+.*$/, '')

function artifactBlock(raw: string): Block | undefined {
  const tag = parseXmlTag(raw, raw.indexOf('<'))
  if (tag?.tagName !== 'artifact') return undefined
  const { id, type, title } = Object.fromEntries(tag.attributes.map(({ name, value }) => [name, value]))
  const body = raw
    .slice(raw.indexOf('<') + tag.raw.length)
    .replace(ARTIFACT_END, '')
    .trim()
  const fence = splitFencedCode(body)
  const artifactType = withoutMedia((type || fence?.opener.lang || 'text').trim().toLowerCase())
  return {
    type: 'artifact',
    content: fence?.body ?? body,
    metadata: {
      artifactType,
      ...(title && { artifactTitle: title }),
      ...(isArtifactUuid(id ?? '') && { artifactId: id }),
    },
  }
}

function islandBlock({ islandType, meta, raw }: SourceBlock): Block | undefined {
  switch (islandType) {
    case 'fence':
      return fenceBlock(raw)
    case 'xml_attr':
    case 'xml_container':
      return artifactBlock(raw)
    case 'json':
      return meta.kind ? { type: 'code', language: 'json', content: raw.trim() } : undefined
    default:
      return undefined
  }
}

const isText = ({ block }: ReplyPiece) => block.type === 'text'

interface Stretch {
  readonly text: string
  /** Where it begins in the answer. */
  readonly offset: number
  readonly streaming: boolean
  /**
   * A table of contents lists only the headings of its own text, so such a document is cut into as few texts as
   * possible.
   */
  readonly isDocument: boolean
  /** The block above. */
  readonly above: ReplyPiece | undefined
}

function cut({ text, offset, streaming, isDocument, above }: Stretch): ReplyPiece[] {
  const pieces: ReplyPiece[] = []
  function add(start: number, raw: string, block?: Block): void {
    if (block) {
      pieces.push({ block, start, raw })
      return
    }
    const last = pieces.at(-1)
    const isLonger = last !== undefined && isText(last)
    const piece = isLonger ? { start: last.start, raw: last.raw + raw } : { start, raw }
    if (isLonger) pieces.pop()
    const indent = indentWidth((pieces.at(-1) ?? above)?.raw ?? '')
    pieces.push({ ...piece, block: { type: 'text', content: outdented(piece.raw, indent) } })
  }

  if (!MAY_HOLD_BLOCKS.test(text)) {
    add(offset, text)
    return pieces
  }
  for (const source of scanContentSource(text, { streaming })) {
    const start = offset + source.start
    const block = islandBlock(source)
    if (block) add(start, source.raw, { ...block, isStreamingBlock: streaming && !source.complete })
    else if (source.kind !== 'prose' || isDocument) add(start, source.raw)
    else {
      for (const { raw, at, isTable } of cutTables(source.raw)) {
        const isArriving = streaming && source.end === text.length && at + raw.length === source.raw.length
        add(start + at, raw, isTable ? { type: 'table', content: raw, isStreamingBlock: isArriving } : undefined)
      }
    }
  }
  return pieces
}

const isFinished = (piece: ReplyPiece) => !isText(piece) && piece.block.isStreamingBlock !== true

/** The blocks up to the last finished one behind which something else has begun. */
function settledOf(pieces: readonly ReplyPiece[]): number {
  const last = pieces.findLastIndex(({ raw }) => raw.trim() !== '')
  return pieces.slice(0, Math.max(last, 0)).findLastIndex(isFinished) + 1
}

const isSame = (one: ReplyPiece | undefined, other: ReplyPiece) =>
  one?.raw === other.raw && one.start === other.start && jsonOf(one.block) === jsonOf(other.block)

/** What hasn't changed since the earlier text stays the same object, so that its view isn't drawn again. */
export function splitReply(text: string, isStreaming: boolean, earlier?: SplitReply): SplitReply {
  const settled = (isStreaming && earlier?.isStreaming && earlier.pieces.slice(0, earlier.settled)) || []
  const last = settled.at(-1)
  const end = last ? last.start + last.raw.length : 0
  const kept = text.startsWith(earlier?.text.slice(0, end) ?? '') ? settled : []
  const from = kept.length > 0 ? end : 0
  const rest = cut({
    text: text.slice(from),
    offset: from,
    streaming: isStreaming,
    isDocument: isDocument(text),
    above: kept.at(-1),
  })
  const pieces = [...kept, ...rest].map((piece, index) => {
    const before = earlier?.pieces[index]
    return before && (before === piece || isSame(before, piece)) ? before : piece
  })
  return { text, isStreaming, pieces, settled: settledOf(pieces) }
}
