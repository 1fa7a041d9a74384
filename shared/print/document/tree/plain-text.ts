import type { DocumentInline } from './document-tree'

function textOf(inline: DocumentInline): string {
  switch (inline.type) {
    case 'text':
    case 'code':
      return inline.value
    case 'strong':
    case 'emphasis':
    case 'delete':
    case 'link':
      return plainText(inline.children)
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
export const plainText = (inlines: readonly DocumentInline[]): string => inlines.map(textOf).join('')
