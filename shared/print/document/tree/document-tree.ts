// A text as plain data, from which all files and pages are written.
import type { CalloutType } from '@quendal/rich-content/syntax/callouts'
import type { MathTypesetEntry } from '../../math/typeset-batch'
import type { DocumentNotice } from '../settings/document-notice'
import type { DocumentSettings, Orientation } from '../settings/document-settings'

export interface DocumentTree {
  readonly settings: DocumentSettings
  /** The text below the settings. Writers look here for the characters that they need fonts for. */
  readonly body: string
  /** There is always one. */
  readonly sections: readonly DocumentSection[]
  readonly toc: readonly TocEntry[]
  /** Captions in the order of their numbers. */
  readonly figures: readonly CaptionRecord[]
  readonly tables: readonly CaptionRecord[]
  readonly bibliography: readonly BibliographyEntry[]
  readonly notes: readonly NoteRecord[]
  readonly notices: readonly DocumentNotice[]
  /** Typeset formulas by their `mathKey`. */
  readonly math: ReadonlyMap<string, MathTypesetEntry>
}

export interface DocumentSection {
  readonly orientation: Orientation
  readonly columns: number
  readonly blocks: readonly DocumentBlock[]
}

export interface HeadingBlock {
  readonly type: 'heading'
  readonly level: number
  readonly id: string
  /** Its text without markup. */
  readonly plain: string
  readonly children: readonly DocumentInline[]
  /** Whether numbering may give it a number. */
  readonly numbered: boolean
  /** Such as "2.1". */
  readonly number?: string
}

export interface ListItem {
  /** Nothing without a check box. */
  readonly checked?: boolean
  readonly children: readonly DocumentBlock[]
}

export type TableCell = readonly DocumentInline[]
type ColumnAlignment = 'left' | 'center' | 'right' | null

export interface TableBlock {
  readonly type: 'table'
  /** One for each column. */
  readonly align: readonly ColumnAlignment[]
  readonly header: readonly TableCell[]
  readonly rows: readonly (readonly TableCell[])[]
  readonly caption?: CaptionRecord
}

export interface FigureBlock {
  readonly type: 'figure'
  readonly url: string
  readonly alt: string
  readonly caption?: CaptionRecord
}

export type DocumentBlock =
  | HeadingBlock
  | TableBlock
  | FigureBlock
  | { readonly type: 'paragraph'; readonly children: readonly DocumentInline[] }
  | { readonly type: 'list'; readonly ordered: boolean; readonly start: number; readonly items: readonly ListItem[] }
  /** A callout is a quote that begins with its title. */
  | { readonly type: 'blockquote'; readonly callout?: CalloutType; readonly children: readonly DocumentBlock[] }
  | { readonly type: 'code'; readonly lang: string; readonly value: string }
  | { readonly type: 'math'; readonly tex: string }
  | { readonly type: 'rule' | 'pageBreak' | 'toc' | 'notes' }
  /** Where the list of references goes. Only the first one may carry the ids of its entries. */
  | { readonly type: 'bibliography'; readonly isRepeated: boolean }

export type DocumentInline =
  | { readonly type: 'text' | 'code'; readonly value: string }
  | { readonly type: 'strong' | 'emphasis' | 'delete'; readonly children: readonly DocumentInline[] }
  | { readonly type: 'highlight' | 'superscript' | 'subscript'; readonly children: readonly DocumentInline[] }
  | { readonly type: 'break' }
  | { readonly type: 'link'; readonly url: string; readonly children: readonly DocumentInline[] }
  | { readonly type: 'image'; readonly url: string; readonly alt: string }
  | CrossReference
  | { readonly type: 'cite'; readonly keys: readonly string[]; readonly label: string; readonly resolved: boolean }
  | { readonly type: 'math'; readonly tex: string; readonly display: boolean }
  /** A note's mark. Only its first one may carry the id that the note leads back to. */
  | { readonly type: 'noteRef'; readonly n: number; readonly isRepeated: boolean }

export interface CrossReference {
  readonly type: 'xref'
  /** `fig:`, `tbl:`, `sec:` or `eq:`, and an id. */
  readonly target: string
  readonly label: string
  readonly resolved: boolean
}

export interface CaptionRecord {
  readonly kind: 'fig' | 'tbl'
  /** Without the kind. */
  readonly id?: string
  readonly number: number
  /** "Figure 2", "Table 1". */
  readonly label: string
  readonly children: readonly DocumentInline[]
}

export interface TocEntry {
  /** Of the heading. */
  readonly id: string
  /** 1 for the document's highest headings. */
  readonly level: number
  readonly text: string
}

export interface NoteRecord {
  readonly n: number
  readonly children: readonly DocumentBlock[]
}

export interface BibliographyEntry {
  /** Of the reference. */
  readonly id: string
  readonly children: readonly DocumentInline[]
}
