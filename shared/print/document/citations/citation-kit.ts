// What the parser needs of the citation engine, which is large and loaded only for texts that cite.
import type { DocumentReference } from '../settings/document-settings'
import type { BibliographyEntry } from '../tree/document-tree'
import type { CiteItem } from './citation-group'

export interface CiteOptions {
  /** The author stands in the sentence, and only the rest in brackets. */
  readonly narrative?: boolean
  /** The number of the note that the citation stands in. */
  readonly noteIndex?: number
}

export interface FormattedCitation {
  readonly label: string
  /** A later citation may change this one, as when two works of one year need letters. */
  onUpdate(listener: (label: string) => void): void
}

export interface CitationFormatter {
  /** Citations are notes in this style. */
  readonly isNote: boolean
  cite(items: readonly CiteItem[], options?: CiteOptions): FormattedCitation
  bibliography(): BibliographyEntry[]
}

export interface CitationKit {
  readonly CitationEngine: new (
    style: string,
    locale: string,
    references: readonly DocumentReference[],
    language: string,
  ) => CitationFormatter
  /** The style that comes with the application; nothing for all others. */
  readonly bundledCslStyle: (id: string) => string | undefined
  readonly BUNDLED_CSL_LOCALE_EN_US: string
}
