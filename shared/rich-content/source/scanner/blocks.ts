/** Constructs that take lines of their own. */
export type BlockIslandType =
  | 'front_matter'
  | 'directive'
  | 'callout'
  | 'footnote_def'
  | 'fence'
  | 'math_block'
  | 'xml_attr'
  | 'xml_region'
  | 'xml_container'
  | 'html_block'
  | 'html_comment'
  | 'anchor'
  | 'json'
  | 'tree'

/** Constructs inside the lines of a paragraph. */
export type InlineIslandType =
  | 'math_inline'
  | 'variable'
  | 'kind_json'
  | 'wikilink'
  | 'media_ref'
  | 'html_comment'
  | 'anchor'
  | 'cite'
  | 'xml_inline'
  | 'xml_tag'
  | 'html_tag'

export type IslandType = BlockIslandType | InlineIslandType

/** What the construct says about itself. Each type has some of these. */
export interface IslandMeta {
  readonly format?: 'yaml' | 'toml'
  readonly name?: string
  /** A directive of one line. */
  readonly leaf?: true
  readonly syntax?: 'mkdocs'
  readonly fold?: 'open' | 'closed'
  readonly id?: string
  readonly fence?: '`' | '~'
  readonly ticks?: number
  readonly lang?: string
  /** The language of a fence that is drawn rather than shown as code. */
  readonly special?: string
  readonly delimiter?: '$$' | '$' | '\\(' | '\\['
  readonly tag?: string
  readonly selfClosing?: true
  /** A closing tag whose opener never came. */
  readonly continuation?: true
  readonly firstKey?: string
  readonly kind?: string
  readonly directive?: true
  readonly template?: true
  readonly target?: string
  readonly embed?: true
  readonly media?: 'image' | 'video' | 'audio'
  readonly n?: number
}

/** A stretch of the text in UTF-16 units, with the same places counted in code points. */
export interface SourceSpan {
  readonly start: number
  readonly end: number
  readonly startCp: number
  readonly endCp: number
  readonly raw: string
}

/** A protected construct: others neither reflow nor reinterpret it, and an edit replaces it whole or not at all. */
export interface SourceIsland extends SourceSpan {
  readonly islandType: IslandType
  /** Found inside prose. */
  readonly inline: boolean
  /** False while the construct is open, or its end is not certain yet. */
  readonly complete: boolean
  readonly meta: IslandMeta
}

/** One cut of a text. The cuts of a text tile it. */
export interface SourceBlock extends SourceSpan {
  /** A gap is the white space between two others. */
  readonly kind: 'prose' | 'island' | 'gap'
  readonly islandType: IslandType | null
  readonly complete: boolean
  readonly meta: IslandMeta
  /** The islands inside a prose block, in their order. */
  readonly inlines: readonly SourceIsland[]
}

export const blocksText = (blocks: readonly SourceBlock[]): string => blocks.map(({ raw }) => raw).join('')

/** All islands in the order of the text, those inside prose among them. */
export function sourceIslands(blocks: readonly SourceBlock[]): SourceIsland[] {
  return blocks.flatMap(({ kind, inlines, islandType, ...rest }) =>
    islandType === null ? inlines : [{ ...rest, islandType, inline: false }],
  )
}
