// Glyphs are drawn on a grid of 24 × 24 units, tiles in a view box of 100 × 100.

export type Dot = readonly [x: number, y: number, r: number]

/**
 * How a drawing lies in its tile: the grid point at the tile's centre, how many grid units the tile spans, and
 * the width of the lines. A solid drawing has one role letter for each subpath, each dot and the node:
 * `f` is filled, `k` is cut out, any other is drawn as a line.
 */
export type TileFit = readonly [cx: number, cy: number, scale: number, strokeWidth: number, roles?: string]

export interface GlyphDrawing {
  /** Path data. Each subpath begins with a capital M and is one part. */
  readonly s: string
  /** Filled dots. */
  readonly f?: readonly Dot[]
  /** The node: the one dot that some looks paint in a colour of its own. */
  readonly n: Dot
}

export interface AppIconGlyph extends GlyphDrawing {
  /** For pictures under 24 px. Dots and node that it leaves out are the main drawing's. */
  readonly small?: Pick<GlyphDrawing, 's'> & Partial<GlyphDrawing>
  /** What tiles draw in place of the main drawing. */
  readonly bold?: GlyphDrawing
  /** The line icon. The third value of its dots is their width in line widths, not a radius. */
  readonly line?: GlyphDrawing
  /** Drawn inside a ring wherever there is no tile. */
  readonly ring?: boolean
  /** The tile is light, and the glyph dark. */
  readonly darkInk?: boolean
  readonly tile?: TileFit
  readonly tileSmall?: TileFit
}

export interface GlyphRow {
  readonly id: string
  readonly color: string
  readonly glyph: AppIconGlyph
}

/** Maps a grid point (x, y) to (a·x + dx, a·y + dy). */
export type Placing = readonly [a: number, dx: number, dy: number]

/** Pixels, or a CSS length. */
export type MarkSize = number | string
