// The form in which each icon is written, once. Everything that the pages and the desktop process read is made of it.
import type { Dot } from '@quendal/icons/app-icons/drawing'

/** What a tile does with a part: fills it, cuts it out, or draws it as a line. Without a tile every part is a line. */
type Role = 'f' | 'k' | 'i'

interface Part {
  readonly role: Role
  /** Path data; each of its subpaths has the role. */
  readonly path: string
}

export interface Spot {
  readonly role: Role
  readonly at: Dot
}

export interface SourceDrawing {
  readonly parts: readonly Part[]
  readonly dots?: readonly Spot[]
  readonly node: Spot
}

export interface SourceLine {
  /** Path data; the main drawing's without any. */
  readonly parts?: readonly string[]
  /** As wide as the line. */
  readonly dots?: readonly (readonly [x: number, y: number])[]
  /** Its width is counted in line widths, 2 without one. */
  readonly node: readonly [x: number, y: number, width?: number]
}

export interface SourceIcon extends SourceDrawing {
  readonly id: string
  readonly label: string
  readonly color: string
  /** For tiles under 24 px. Dots and node that it leaves out are the main drawing's. */
  readonly small?: Pick<SourceDrawing, 'parts'> & Partial<SourceDrawing>
  /** For tiles, when the main drawing is only good as lines. */
  readonly bold?: SourceDrawing
  /** The line icon. Without one it is the main drawing, brought to the size of the other line icons. */
  readonly line?: SourceLine
  readonly darkInk?: boolean
}

export const fill = (...paths: string[]): Part => ({ role: 'f', path: paths.join('') })
export const cut = (...paths: string[]): Part => ({ role: 'k', path: paths.join('') })
export const line = (...paths: string[]): Part => ({ role: 'i', path: paths.join('') })

export const dot = (...at: Dot): Spot => ({ role: 'i', at })
export const hole = (...at: Dot): Spot => ({ role: 'k', at })
