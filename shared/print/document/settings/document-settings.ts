import type { PageSizeKey } from './page-sizes'

/** Texts that may hold `{page}`, `{pages}`, `{title}`, `{subtitle}`, `{author}` and `{date}`. */
export interface HeaderFooterSpec {
  readonly left?: string
  readonly center?: string
  readonly right?: string
}

export interface PersonName {
  readonly family?: string
  readonly given?: string
  readonly literal?: string
}

export interface CslDate {
  /** One list of a year, and perhaps a month and a day. */
  readonly 'date-parts'?: readonly (readonly (number | string)[])[]
  readonly literal?: string
}

/** A reference as citation processors exchange it. */
export interface DocumentReference {
  /** The key that the text cites. */
  readonly id: string
  readonly type?: string
  readonly title?: string
  readonly author?: readonly PersonName[]
  readonly editor?: readonly PersonName[]
  readonly issued?: CslDate
  readonly 'container-title'?: string
  readonly publisher?: string
  readonly 'publisher-place'?: string
  readonly volume?: string
  readonly issue?: string
  readonly page?: string
  readonly edition?: string
  readonly URL?: string
  readonly DOI?: string
}

export type Orientation = 'portrait' | 'landscape'

export interface Margins {
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly left: number
}

/** All that a text says about its pages. Lengths are points. */
export interface DocumentSettings {
  readonly title?: string
  readonly subtitle?: string
  readonly author?: string
  readonly date?: string
  /** A picture's address. */
  readonly logo?: string
  readonly lang: string
  readonly page: {
    readonly size: PageSizeKey
    /** Of the upright page, whatever the orientation. */
    readonly width: number
    readonly height: number
    readonly label: string
    readonly orientation: Orientation
    readonly margins: Margins
  }
  /** Never without a title. */
  readonly cover: boolean
  readonly toc: { readonly enabled: boolean; readonly depth: number; readonly title: string }
  readonly header?: HeaderFooterSpec
  readonly footer?: HeaderFooterSpec
  /** The first page has no header and no footer. */
  readonly differentFirstPage: boolean
  readonly columns: 1 | 2 | 3
  readonly numberSections: boolean
  /** A style's id, or the address of its file. */
  readonly citationStyle: string
  readonly bibliographyTitle: string
  readonly references: readonly DocumentReference[]
  readonly hyphenate: boolean
  readonly fontSize: number
}
