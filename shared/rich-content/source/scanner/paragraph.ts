import type { Island, SourceScanner } from './scanner'

/** The lines of a paragraph, while they are searched for islands. */
export interface Paragraph {
  readonly from: number
  readonly to: number
  /** How many more characters may be spent on finding where JSON objects end. */
  jsonBudget: number
}

/** What begins at a mark inside a paragraph. */
type InlineFind =
  /** Nothing, or something that others needn't know. Reading goes on at `to`. */
  | { readonly to: number }
  | { readonly island: Island }
  /** What is still to come decides it, so nothing from here on is certain. */
  | { readonly isUndecided: true }
  /** An island that ends the paragraph. An orphan is a closing tag whose opener never came. */
  | { readonly breakIsland: Island; readonly isOrphan?: true }

/** Nothing when no construct of this sort begins there. */
export type InlineDetector = (scanner: SourceScanner, at: number, paragraph: Paragraph) => InlineFind | undefined
