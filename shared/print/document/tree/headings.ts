import type { DocumentBlock, HeadingBlock, TocEntry } from './document-tree'
import type { ElementIds } from './element-ids'
import type { Draft } from './parse-state'
import type { SectionDraft } from './sections'

const LOWEST_LEVEL = 6

export const isHeading = (block: DocumentBlock | undefined): block is HeadingBlock => block?.type === 'heading'

/** Those in lists, quotes and notes have no part in numbers and contents. */
export const headingsIn = (sections: readonly SectionDraft[]): Draft<HeadingBlock>[] =>
  sections.flatMap(({ blocks }) => blocks.filter(isHeading))

/** Nothing in a text without headings. */
export function topLevelOf(headings: readonly HeadingBlock[]): number | undefined {
  const top = headings.reduce((least, { level }) => Math.min(least, level), LOWEST_LEVEL + 1)
  return top > LOWEST_LEVEL ? undefined : top
}

export function numberHeadings(headings: readonly Draft<HeadingBlock>[], topLevel: number): void {
  const counters: number[] = []
  for (const heading of headings) {
    if (!heading.numbered) continue
    const depth = heading.level - topLevel
    counters[depth] = (counters[depth] ?? 0) + 1
    counters.length = depth + 1
    heading.number = Array.from(counters, (count) => count ?? 1).join('.')
  }
}

/** A heading that the text doesn't have itself, such as "Notes". */
export const generatedHeading = (text: string, idBase: string, level: number, ids: ElementIds): HeadingBlock => ({
  type: 'heading',
  level,
  id: ids.unique(idBase),
  plain: text,
  children: [{ type: 'text', value: text }],
  numbered: false,
})

export const contentsOf = (headings: readonly HeadingBlock[], topLevel: number, depth: number): TocEntry[] =>
  headings
    .map(({ id, level, number, plain }) => ({
      id,
      level: level - topLevel + 1,
      text: number ? `${number} ${plain}`.trim() : plain,
    }))
    // Nobody could read or press an entry without text.
    .filter(({ level, text }) => level <= depth && text !== '')
