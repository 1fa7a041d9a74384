import type { ImageMap } from '../export/images/resolve-images'
import type { FontFaces } from '../fonts/font-faces'
import type { DocumentTree } from '../tree/document-tree'
import type { LineSetter } from './break-lines'

export interface PdfContext {
  readonly tree: DocumentTree
  readonly images: ImageMap
  readonly faces: FontFaces
  /** Absent where nothing is hyphenated. */
  readonly setter: LineSetter | undefined
  /** The points that the current blocks may use. */
  readonly width: number
  /** Of the text on a page of the current section. */
  readonly pageHeight: number
  readonly tocIds: ReadonlySet<string>
  /** The level of the document's highest headings. */
  readonly minLevel: number
  /** A character that no font has was left out. */
  readonly onDropped: () => void
}

/**
 * The name of a place that links lead to. The writer keeps the names in a list, whose own members (such as "length")
 * must not be among them.
 */
export const destination = (id: string): string => (id in Array.prototype ? `${id} ` : id)
