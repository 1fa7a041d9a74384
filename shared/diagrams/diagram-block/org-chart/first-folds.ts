import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { foldedForLevels } from '../../graph-canvas/folds/depths'
import type { Size } from '../../layouts/graph'
import { textScale } from '../../text-scale'
import { readableLevels } from './readable-levels'

/** A person's card with a name and a role, at the usual size of text. */
const CARD: Size = { width: 200, height: 104 }
/** What the tools take of the frame's height. */
const TOOLS_HEIGHT = 64

/**
 * The people whose teams are folded when an org chart opens. Whole, a chart of sixty people could not be read, and a part
 * of it would show one team without the others. So the upper levels stand there, each with the number of people below.
 */
export function foldedAtFirst({ type, nodes, edges }: DiagramSpec, frame: Size): readonly string[] {
  if (type !== 'orgchart' || frame.width === 0) return []
  const scale = textScale()
  const { count, depths } = readableLevels(
    nodes.map(({ id }) => ({ id, ...CARD })),
    edges,
    { width: frame.width / scale, height: frame.height / scale - TOOLS_HEIGHT },
  )
  return foldedForLevels(count, new Set(edges.map(({ source }) => source)), depths)
}
