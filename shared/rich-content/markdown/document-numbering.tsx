import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

export type LabelKind = 'fig' | 'tbl' | 'eq' | 'sec'

/** What a label stands for, and the words that a reference to it shows. */
export interface LabelledPart {
  readonly kind: LabelKind
  readonly display: string
}

/** The numbers of a document that is drawn in several pieces, so that each piece shows those of the whole. */
export interface DocumentNumbering {
  /** Notes by their identifier, in lower case. */
  readonly footnotes: ReadonlyMap<string, number>
  readonly byLabel: ReadonlyMap<string, LabelledPart>
  /** The numbers of all figures with one caption, in their order, by `captionKey`. */
  readonly byCaption: ReadonlyMap<string, readonly string[]>
}

/** Stands where a document that is drawn in pieces lists its notes. */
export const DOCUMENT_FOOTNOTES_MARKER = '<!-- orvek:document-footnotes -->'

const DocumentNumberingContext = sharedContext<DocumentNumbering | null>(
  '@quendal/rich-content/document-numbering',
  null,
)

export const useDocumentNumbering = (): DocumentNumbering | null => use(DocumentNumberingContext)

export function DocumentNumberingProvider({
  numbering,
  children,
}: {
  numbering: DocumentNumbering | null
  children?: ReactNode
}) {
  return <DocumentNumberingContext value={numbering}>{children}</DocumentNumberingContext>
}
