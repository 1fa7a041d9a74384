// What the boxes of a canvas find around them.
import { sharedContext } from '@quendal/kit/shared-context'
import type { NodeDensity } from '../names/density'

export const DensityContext = sharedContext<NodeDensity>('quendal.graph-canvas.density', 'cards')

/** The boxes with a line back to themselves. That line isn't drawn; the box says so itself. */
export const SelfLinkedContext = sharedContext<ReadonlySet<string>>('quendal.graph-canvas.self-linked', new Set())
