import type { Point } from '@quendal/diagrams/layouts/graph'
import type { NodeDensity } from '../names/density'

/** Where the canvas was looked at: a place p shows at p × zoom + (x, y). */
export interface KeptViewport extends Point {
  readonly zoom: number
  /** The frame's width at that time, where it was known. */
  readonly paneW?: number
}

/** All that is kept of how a person arranged a graph. */
export interface ArrangementRecord {
  readonly arrangement: string
  /** The places that a person gave to boxes: by arrangement (and `@names`, where only names show), then by box. */
  readonly places: Readonly<Record<string, Readonly<Record<string, Point>>>>
  readonly density?: NodeDensity
  readonly viewport?: KeptViewport
  /** The folded boxes. */
  readonly collapsed?: readonly string[]
}

/** Where a record is kept. `read` answers at once, with whatever is there. */
export interface ArrangementStore {
  read(): unknown
  write(record: ArrangementRecord): void
  /** Makes the change to the newest record, which another window may have written without `read` knowing of it. */
  change?(make: (newest: unknown) => ArrangementRecord): void
}
