import type { DocumentInline } from './document-tree'

/** What stands for an inline in place of the usual; nothing to leave it at that. */
type Instead = (inline: DocumentInline) => string | undefined

function textOf(inline: DocumentInline, instead: Instead): string {
  switch (inline.type) {
    case 'text':
    case 'code':
      return inline.value
    case 'strong':
    case 'emphasis':
    case 'delete':
    case 'highlight':
    case 'superscript':
    case 'subscript':
    case 'link':
      return plainText(inline.children, instead)
    case 'xref':
    case 'cite':
      return inline.label
    case 'image':
      return inline.alt
    case 'math':
      return inline.tex
    case 'break':
      return ' '
    case 'noteRef':
      return ''
  }
}

/** What the inlines say, without markup and note marks. */
export const plainText = (inlines: readonly DocumentInline[], instead: Instead = () => undefined): string =>
  inlines.map((inline) => instead(inline) ?? textOf(inline, instead)).join('')
