import type { RootContent } from 'mdast'
import type { DocumentSettings } from '../settings/document-settings'
import { convertBlocks } from './blocks'
import { directiveIn } from './directive-lines'
import type { DocumentBlock, DocumentSection } from './document-tree'
import type { Draft, ParseState } from './parse-state'

export interface SectionDraft extends Draft<Omit<DocumentSection, 'blocks'>> {
  blocks: DocumentBlock[]
}

/** A break at a section's edge would give an empty page. */
function withoutOuterBreaks(blocks: readonly DocumentBlock[]): DocumentBlock[] {
  const isFilled = ({ type }: DocumentBlock) => type !== 'pageBreak'
  const first = blocks.findIndex(isFilled)
  return first === -1 ? [] : blocks.slice(first, blocks.findLastIndex(isFilled) + 1)
}

/** The text's blocks, in a section for each stretch of pages that are alike. */
export function sectionsOf(
  nodes: readonly RootContent[],
  { page, columns }: DocumentSettings,
  state: ParseState,
): SectionDraft[] {
  const usual = { orientation: page.orientation, columns }
  const sections: SectionDraft[] = [{ ...usual, blocks: [] }]
  const placed = { toc: false, bibliography: false }
  let start = 0
  const add = (blocks: readonly DocumentBlock[]) => {
    for (const block of blocks) sections.at(-1)?.blocks.push(block)
  }
  for (const [index, node] of nodes.entries()) {
    const directive = node.type === 'html' ? directiveIn(node.value) : undefined
    if (!directive) continue
    add(convertBlocks(nodes.slice(start, index), state))
    start = index + 1
    switch (directive.type) {
      case 'section':
        sections.push({ ...usual, ...directive.options, blocks: [] })
        break
      case 'pagebreak':
        add([{ type: 'pageBreak' }])
        break
      case 'toc':
        if (!placed.toc) add([{ type: 'toc' }])
        placed.toc = true
        break
      case 'bibliography':
        add([{ type: 'bibliography', isRepeated: placed.bibliography }])
        placed.bibliography = true
    }
  }
  add(convertBlocks(nodes.slice(start), state))
  return sections
    .map((section) => ({ ...section, blocks: withoutOuterBreaks(section.blocks) }))
    .filter(({ blocks }, index) => index === 0 || blocks.length > 0)
}
