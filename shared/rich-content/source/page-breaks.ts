// Marks in a text that printing and export heed.
import { linesOf } from './code-ranges/lines'

/** Forces a page break where it stands on a line of its own. */
export const PAGE_BREAK_MARKER = '<!-- pagebreak -->'
export const PAGE_BREAK_CLASS = 'orvek-page-break'
export const PAGE_BREAK_LABEL = 'Page break'

export interface SectionBreak {
  readonly orientation?: 'landscape' | 'portrait'
  readonly columns?: 1 | 2 | 3
}

const CODE_INDENT = 4
const BREAK_LENGTHS = { shortest: 8, longest: 200 }

/** The line without the white space around it; nothing when it is indented so far that it is code. */
function markerOf(line: string): string | undefined {
  let width = 0
  for (const char of line) {
    if (char === ' ' || char === '\u00a0') width++
    else if (char === '\t') width += CODE_INDENT
    else break
  }
  return width < CODE_INDENT ? line.trim() : undefined
}

const BREAK_COMMENT = /^<!--\s*(?:page[ _-]?break|new[ _-]?page)\s*-->$/i
const BREAK_COMMAND = /^\\(?:pagebreak|newpage|clearpage)(?:\s*\{\s*\})?$/i
const EMPTY_DIV = /^<div(\s[^>]*?)(?:\/>|>\s*<\/div>)$/i
const BREAK_STYLE = /page-break-(?:after|before)\s*:\s*always|break-(?:after|before)\s*:\s*page/i
const CLASSES = /\sclass\s*=\s*(?:"([^"]*)"|'([^']*)')/i
const BREAK_CLASSES = ['pagebreak', 'page-break']

export function isPageBreakLine(line: string): boolean {
  const marker = markerOf(line) ?? ''
  if (marker.length < BREAK_LENGTHS.shortest || marker.length > BREAK_LENGTHS.longest) return false
  if (BREAK_COMMENT.test(marker) || BREAK_COMMAND.test(marker)) return true
  const attributes = EMPTY_DIV.exec(marker)?.[1] ?? ''
  const [, quoted, other = ''] = CLASSES.exec(attributes) ?? []
  const classes = (quoted ?? other).toLowerCase().split(/\s+/)
  return BREAK_STYLE.test(attributes) || BREAK_CLASSES.some((name) => classes.includes(name))
}

const SECTION_COMMENT = /^<!--\s*section(?:[ _-]?break)?\b\s*:?/i
const COMMENT_END = '-->'
const COLUMNS = /\b(?:columns?|cols?)\s*[=:]\s*(\d)(?!\d)|(?<!\d)(\d)[- ]?columns?\b/

/** What the pages below the line look like; nothing when no section begins there. */
export function parseSectionBreak(line: string): SectionBreak | null {
  const marker = markerOf(line) ?? ''
  const opener = SECTION_COMMENT.exec(marker)?.[0]
  if (opener === undefined || marker.indexOf(COMMENT_END) !== marker.length - COMMENT_END.length) return null
  const options = marker.slice(opener.length, -COMMENT_END.length).toLowerCase()
  const orientation = /\blandscape\b/.test(options) ? 'landscape' : /\bportrait\b/.test(options) ? 'portrait' : null
  const [, behind, before] = COLUMNS.exec(options) ?? []
  const columns = behind ?? before
  return {
    ...(orientation && { orientation }),
    ...(columns !== undefined && { columns: Math.min(Math.max(Number(columns), 1), 3) as 1 | 2 | 3 }),
  }
}

export const isBreakLine = (line: string): boolean => isPageBreakLine(line) || parseSectionBreak(line) !== null

const TOC_MARKER = /^(?:\[\[\s*toc\s*\]\]|\[toc\]|\$\{toc\}|<!--\s*toc\s*-->|\\tableofcontents)$/i
const BIBLIOGRAPHY_MARKER =
  /^(?:\[\[\s*(?:bibliography|references)\s*\]\]|<!--\s*(?:bibliography|references)\s*-->|\\printbibliography|\\bibliography\{[^}]*\})$/i

export const isTocMarker = (line: string): boolean => TOC_MARKER.test(markerOf(line) ?? '')

export const isBibliographyMarker = (line: string): boolean => BIBLIOGRAPHY_MARKER.test(markerOf(line) ?? '')

/** Pages are cut by runs alone: a fence ends at the next one of its kind, also when it shows markdown with code in it. */
const FENCE = /^\s*(```+|~~~+)/

/** The texts between the breaks, without the empty ones. There is always one. */
export function splitAtPageBreaks(text: string): string[] {
  const { starts, ends } = linesOf(text)
  const sections: string[][] = [[]]
  let fence = ''
  for (const [index, start] of starts.entries()) {
    const line = text.slice(start, ends[index])
    const run = FENCE.exec(line)?.[1] ?? ''
    if (fence === '') fence = run
    else if (run.startsWith(fence)) fence = ''
    if (fence === '' && run === '' && isBreakLine(line)) sections.push([])
    else sections.at(-1)?.push(line)
  }
  const texts = sections.map((lines) => lines.join('\n'))
  const filled = texts.filter((section) => /\S/.test(section))
  return filled.length > 0 ? filled : [texts.at(-1) ?? '']
}
