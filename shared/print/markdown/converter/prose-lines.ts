// What refers from one place of a text to another is resolved first, while the lines are still as they were written.
import { type FenceLineRole, mapInlineCodeSpans } from '@quendal/rich-content/code-ranges'
import { inlineReferenceLinks, linkDefinitionLines, readLinkDefinitions } from '@quendal/rich-content/link-definitions'
import { SetAside } from '@quendal/rich-content/set-aside'
import { renderFootnotes } from './footnotes'
import { HIDDEN_NOTE_START, type PlaceholderStore } from './placeholders'
import type { SkinClasses } from './skins'

/** Comments, elements whose content is no text, and tags. What is not closed reaches to the end. */
const LITERAL_MARKUP = /<!--[\s\S]*?(?:-->|$)|<(script|style|head)(?=[\s/>])[\s\S]*?(?:<\/\1\s*>|$)|<\/?[a-z][^<>]*>/gi

/** Markup refers to no notes, though it may look so. */
function hideNotesInMarkup(lines: string[], roles: readonly FenceLineRole[]): void {
  for (let start = 0; start < lines.length; start++) {
    let end = start
    while (roles[end] === 'prose' && end < lines.length) end++
    const run = lines.slice(start, end).join('\n')
    if (run.includes('[^') && run.includes('<')) {
      const code = new SetAside('\uE015')
      const hidden = mapInlineCodeSpans(run, (_, raw) => code.take(raw)).replaceAll(LITERAL_MARKUP, (markup) =>
        markup.replaceAll('[^', HIDDEN_NOTE_START),
      )
      for (const [offset, line] of code.putBack(hidden).split('\n').entries()) lines[start + offset] = line
    }
    start = end
  }
}

function inlineReferences(lines: string[], roles: readonly FenceLineRole[]): void {
  const prose = lines.map((line, index) => (roles[index] === 'prose' ? line : '')).join('\n')
  const definitions = readLinkDefinitions(prose)
  if (definitions.size === 0) return
  for (const index of linkDefinitionLines(prose)) lines[index] = ''
  for (const [index, line] of lines.entries())
    if (roles[index] === 'prose') lines[index] = inlineReferenceLinks(line, definitions)
}

const DEFINITION = /^ {0,3}: {1,3}(?=\S)/
/** A heading, a quote, an item, a table or markup is no term, nor is what is bold already. */
const NO_TERM = /^\s|^(?:#{1,6}\s|[><:]|[-+*]\s|\d+[.)]\s)|\||\*\*|^$/
const TABLE_ROW = /^ {0,3}\|/

/** Writes each term that is defined in bold, and what it means below it. */
function writeDefinitions(lines: string[], roles: readonly FenceLineRole[]): void {
  let isBelowTerm = false
  for (const [index, line] of lines.entries()) {
    const isDefinition = roles[index] === 'prose' && DEFINITION.test(line)
    if (!isDefinition) {
      isBelowTerm &&= line.trim() === ''
      continue
    }
    const above = lines[index - 1]?.trim() === '' ? index - 2 : index - 1
    const term = lines[above] ?? ''
    // A table's caption begins with the same sign.
    const isTerm = roles[above] === 'prose' && !NO_TERM.test(term) && !TABLE_ROW.test(lines[index + 1] ?? '')
    if (!isBelowTerm && !isTerm) continue
    if (!isBelowTerm) lines[above] = `**${term.trim()}**`
    lines[index] = line.replace(DEFINITION, '')
    isBelowTerm = true
  }
}

/** Writes links with their addresses and footnotes with their numbers. Answers the notes as HTML. */
export function prepareProse(
  lines: string[],
  roles: readonly FenceLineRole[],
  skin: SkinClasses,
  store: PlaceholderStore,
): string {
  hideNotesInMarkup(lines, roles)
  inlineReferences(lines, roles)
  writeDefinitions(lines, roles)
  return renderFootnotes(lines, roles, skin, store)
}
