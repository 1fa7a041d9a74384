import type { DocumentNumbering } from '../document-numbering'
import { emojiShortcodes } from '../late-engines/emoji/emoji-engine'
import type { ParseFile } from '../late-engines/parse-data'
import type { MarkdownNode } from '../markdown-tree'
import { abbreviationDefinitions, applyAbbreviations } from './abbreviations'
import { citationMarkers } from './citation-markers'
import { ownDirectives } from './directives'
import { documentFootnotesSection, footnoteIdentifiers } from './document-footnotes'
import { dropEscapeMarks } from './escape-marks'
import { imageFigures, numberFigures } from './figures'
import { headingIds } from './heading-ids'
import { applyInlineRules } from './inline-rules'
import { resolveRefsInMath } from './math-references'
import { mentions } from './mentions'
import { pageBreaks } from './page-breaks'
import { tocMarkers } from './table-of-contents'
import { templateVariables } from './template-variables'
import { blockEmbeds } from './wiki-links'

/** All constructs of our own, in the one order that works: each reads what those before it have left. */
export function ownSyntax({ numbering, inlineOnly }: { numbering: DocumentNumbering | null; inlineOnly: boolean }) {
  const emoji = emojiShortcodes()
  return (tree: MarkdownNode, file: ParseFile & { readonly value: unknown }): void => {
    const source = String(file.value)
    citationMarkers(tree)
    templateVariables(tree)
    headingIds(tree)
    const abbreviations = inlineOnly ? undefined : abbreviationDefinitions(tree, source)
    pageBreaks(tree, source)
    tocMarkers(tree, source)
    ownDirectives(tree, source)
    imageFigures(tree)
    const labels = numberFigures(tree, numbering)
    resolveRefsInMath(tree, labels)
    applyInlineRules(tree, {
      labels,
      footnotes: footnoteIdentifiers(tree),
      documentFootnotes: numbering?.footnotes,
    })
    mentions(tree)
    blockEmbeds(tree)
    if (abbreviations) applyAbbreviations(tree, abbreviations)
    emoji(tree, file)
    if (numbering) documentFootnotesSection(tree, numbering.footnotes)
    dropEscapeMarks(tree)
  }
}
