// Lines that say something about the pages: breaks, sections, and where the contents and the references go. They become
// comments, which the markdown parser leaves in their places.
import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { withoutDatedItems } from '@quendal/rich-content/dated-lines'
import {
  isBibliographyMarker,
  isPageBreakLine,
  isTocMarker,
  parseSectionBreak,
  type SectionBreak,
} from '@quendal/rich-content/page-breaks'

type Directive =
  { readonly type: 'pagebreak' | 'toc' | 'bibliography' } | { readonly type: 'section'; readonly options: SectionBreak }

const CAPTION = /^ {0,3}(?:Table:|:)\s+(?=\S)/
const TABLE_LINE = /^ {0,3}\|/

function markerFor(line: string): string | undefined {
  const section = parseSectionBreak(line)
  if (section) return `<!--orvek:section ${JSON.stringify(section)}-->`
  if (isPageBreakLine(line)) return '<!--orvek:pagebreak-->'
  if (isTocMarker(line)) return '<!--orvek:toc-->'
  return isBibliographyMarker(line) ? '<!--orvek:bibliography-->' : undefined
}

/** For each line, whether the nearest line above it that isn't empty is part of a table. */
function followsTable(lines: readonly string[]): boolean[] {
  let isBelow = false
  return lines.map((line) => {
    const before = isBelow
    if (line.trim() !== '') isBelow = TABLE_LINE.test(line)
    return before
  })
}

export function markDirectiveLines(written: string): string {
  const text = withoutDatedItems(written)
  const roles = fenceLineRoles(text)
  const lines = text.split(/\r?\n/)
  const isBelowTable = followsTable(lines)
  const isAboveTable = followsTable([...lines].reverse()).reverse()
  const marked = lines.flatMap((line, index) => {
    if (roles[index] !== 'prose') return line
    const marker = markerFor(line)
    // Its indentation says whether it belongs to a list item.
    if (marker !== undefined) return ['', /^\s*/.exec(line) + marker, '']
    const isCaption = CAPTION.test(line) && (isBelowTable[index] || isAboveTable[index])
    return isCaption ? ['', line.replace(CAPTION, 'Table: ').trimEnd(), ''] : line
  })
  return marked.join('\n')
}

const MARKER = /^<!--orvek:(section|pagebreak|toc|bibliography)((?:(?!-->)[\s\S])*)-->$/

const sectionOptions = (json: string): SectionBreak => {
  try {
    const options: unknown = JSON.parse(json)
    if (typeof options !== 'object' || options === null) return {}
    // A person may have written the comment, so only what a section can be is taken over.
    const { orientation, columns } = options as SectionBreak
    return {
      ...((orientation === 'landscape' || orientation === 'portrait') && { orientation }),
      ...((columns === 1 || columns === 2 || columns === 3) && { columns }),
    }
  } catch {
    // Words that are no options leave the section as the document is.
    return {}
  }
}

/** What a comment says about the pages; nothing for any other HTML. */
export function directiveIn(html: string): Directive | undefined {
  const [, type, rest = ''] = MARKER.exec(html.trim()) ?? []
  if (type === 'section') return { type, options: sectionOptions(rest) }
  return type === 'pagebreak' || type === 'toc' || type === 'bibliography' ? { type } : undefined
}
