import type { ImageMap } from '../export/images/resolve-images'
import type { DocumentTree } from '../tree/document-tree'

export interface DocxContext {
  readonly tree: DocumentTree
  readonly images: ImageMap
  /** The bookmark of a place that links lead to. */
  readonly bookmarkOf: (key: string) => string
  /** Each list counts by itself, so each gets a number of its own. */
  readonly nextList: () => number
  /** The points that the current blocks may use. */
  readonly width: number
  /** Of the text on a page. */
  readonly pageHeight: number
  /** The level of the document's highest headings. */
  readonly minLevel: number
  /** Where headings begin, as far as that is known. */
  readonly headingPages: ReadonlyMap<string, number> | undefined
}
