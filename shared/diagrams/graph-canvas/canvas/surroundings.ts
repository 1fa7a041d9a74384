// Contexts that the boxes of a canvas read.
import { sharedContext } from '@quendal/kit/shared-context'
import type { FoldControls } from '../folds/fold-controls'
import type { NodeDensity } from '../names/density'

const NO_BOXES: ReadonlySet<string> = new Set()

export const DensityContext = sharedContext<NodeDensity>('quendal.graph-canvas.density', 'cards')

/** The boxes with a line back to themselves. That line isn't drawn; the box says so itself. */
export const SelfLinkedContext = sharedContext('quendal.graph-canvas.self-linked', NO_BOXES)

/** The boxes that have a fold button. */
export const FoldableContext = sharedContext('quendal.graph-canvas.foldable', NO_BOXES)

/** Missing where the canvas doesn't fold. */
export const FoldControlsContext = sharedContext<FoldControls | undefined>(
  'quendal.graph-canvas.fold-controls',
  undefined,
)
