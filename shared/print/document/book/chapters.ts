/*
 * Cuts a document into the chapters of a book and records which file holds each link target. The
 * chapters come first, since the map of anchors is built from their blocks. Both steps need the
 * same tree, because the ids of notes and references are read from it and not from the blocks that
 * show them.
 */
import type { DocumentBlock, DocumentTree } from '../tree/document-tree'
import { inlinesOf, withInnerBlocks } from '../tree/parts'

export interface Chapter {
  readonly file: string
  readonly title: string
  readonly blocks: readonly DocumentBlock[]
}

/** The text cut at its highest headings. There is always a chapter. */
export function chaptersOf({ sections, settings }: DocumentTree): Chapter[] {
  const blocks = sections.flatMap((section) => section.blocks).filter(({ type }) => type !== 'pageBreak')
  const levels = blocks.flatMap((block) => (block.type === 'heading' ? block.level : []))
  // With levels 2, 3 and 2 the highest is 2, and the text is cut at both of those headings.
  // Without headings the 7 remains, and everything goes into one part.
  const highest = Math.min(7, ...levels)
  const parts: DocumentBlock[][] = []
  for (const block of blocks) {
    const begins = block.type === 'heading' && block.level === highest
    const open = parts.at(-1)
    // Blocks before the first such heading open a part of their own, so nothing is lost.
    if (begins || !open) parts.push([block])
    else open.push(block)
  }
  if (parts.length === 0) return [{ file: 'chapter-1.xhtml', title: settings.title ?? 'Document', blocks: [] }]
  return parts.map((part, index) => {
    const [first] = part
    const heading = first?.type === 'heading' ? first.plain.trim() : ''
    return { file: `chapter-${index + 1}.xhtml`, title: heading || settings.title || 'Start', blocks: part }
  })
}

function anchorsOf(block: DocumentBlock, { bibliography, notes }: DocumentTree): string[] {
  // A repeated reference gets no anchor, as one id may stand only once and the note links back to
  // the first.
  const marks = inlinesOf(block).flatMap((inline) =>
    inline.type === 'noteRef' && !inline.isRepeated ? `noteref-${inline.n}` : [],
  )
  const caption = 'caption' in block ? block.caption : undefined
  const own = caption?.id === undefined ? [] : [`${caption.kind}:${caption.id}`]
  switch (block.type) {
    case 'heading':
      return [block.id, ...marks]
    case 'bibliography':
      return block.isRepeated ? [] : bibliography.map(({ id }) => `ref-${id}`)
    case 'notes':
      return notes.flatMap(({ n, children }) => [
        `note-${n}`,
        ...children
          .flatMap(withInnerBlocks)
          .flatMap((inner) => anchorsOf(inner, { bibliography, notes } as DocumentTree)),
      ])
    default:
      return [...own, ...marks]
  }
}

/** In which file each place lies that something may link to. */
export const anchorFiles = (chapters: readonly Chapter[], tree: DocumentTree): ReadonlyMap<string, string> =>
  new Map(
    chapters.flatMap(({ file, blocks }) =>
      blocks
        .flatMap(withInnerBlocks)
        .flatMap((block) => anchorsOf(block, tree))
        .map((anchor) => [anchor, file] as const),
    ),
  )
