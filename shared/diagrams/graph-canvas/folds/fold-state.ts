import type { Link } from '@quendal/diagrams/layouts/graph'

export interface FoldState {
  /** The boxes that can be folded. */
  readonly foldable: ReadonlySet<string>
  /** The folded boxes that are seen themselves. */
  readonly folded: ReadonlySet<string>
  readonly hiddenNodes: ReadonlySet<string>
  readonly hiddenEdges: ReadonlySet<string>
  /** Between which boxes a line is drawn meanwhile. */
  readonly reattached: ReadonlyMap<string, Link>
  /** How many boxes lie below each foldable one. */
  readonly descendantCount: ReadonlyMap<string, number>
}
