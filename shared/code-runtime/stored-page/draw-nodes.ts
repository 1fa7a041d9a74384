/** Where a drawn node stands in its page file, for the editor. */
export interface NodeSource {
  readonly pos: readonly [line: number, column: number, toLine: number, toColumn: number]
  /** The component of the file that was being drawn; null in the page itself. */
  readonly in: string | null
}

export type DrawnProps = Readonly<Record<string, unknown>>

/** What a page tree becomes: plain data, which the company page turns into elements. */
export type StoredPageNode =
  | { readonly t: 'text'; readonly v: string }
  /** Words in place of what can't be drawn. */
  | { readonly t: 'stand'; readonly msg: string }
  | {
      readonly t: 'el'
      readonly tag: string
      readonly props: DrawnProps
      readonly kids: readonly StoredPageNode[]
      readonly src?: NodeSource
    }
  | {
      readonly t: 'prim'
      readonly name: string
      readonly cls: 'leaf' | 'island'
      readonly props: DrawnProps
      readonly kids: readonly StoredPageNode[]
      readonly src?: NodeSource
    }
  /** A part of the file's own browser code. */
  | {
      readonly t: 'client'
      readonly name: string
      readonly props: DrawnProps
      readonly kids: readonly StoredPageNode[]
    }
