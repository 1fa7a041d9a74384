/*
 * Grows a tree of boxes on a timer, and draws another tree on two canvases. A count in state says
 * how many boxes are there, and the shown graph is cut from the full tree by that count. At the
 * full size the timer stops, unless the switch for later changes is on.
 */
import { Button } from '@quendal/design-system/control-button'
import { Switch } from '@quendal/design-system/switch'
import { useEffect, useMemo, useState } from 'react'
import { Example } from '../../example'
import { GraphSample, type SampleGraph, treeOf } from '../../samples/graph'

export const title = 'Graphs: arriving, and in two places'

const WHOLE = treeOf(50, 4)
const PIECE_MS = 120
const EDIT_MS = 1500

/**
 * Edges are kept by their target alone, so a box must stand behind its parent in the list.
 * Otherwise an edge would start at a box that is not there yet.
 */
const firstOf = ({ nodes, edges }: SampleGraph, count: number): SampleGraph => {
  const ids = new Set(nodes.slice(0, count).map(({ id }) => id))
  return { nodes: nodes.slice(0, count), edges: edges.filter(({ target }) => ids.has(target)) }
}

/** A graph that arrives box by box, as in an answer. An agent may then go on changing it. */
function Arriving() {
  const [count, setCount] = useState(1)
  const [isEdited, setEdited] = useState(false)
  const isWhole = count >= WHOLE.nodes.length
  // The count stays out of the dependencies, as the setter works from the last value; the timer
  // restarts only when the pace or the goal changes. With 50 boxes and the switch on, 50 drops to
  // 40, then climbs by one per tick to 50 and drops again.
  useEffect(() => {
    if (isWhole && !isEdited) return
    const timer = setInterval(
      () => setCount((last) => (isEdited && last >= WHOLE.nodes.length ? last - 10 : last + 1)),
      isWhole || isEdited ? EDIT_MS : PIECE_MS,
    )
    return () => clearInterval(timer)
  }, [isWhole, isEdited])
  // Turning the switch alone leaves the count as it is, so the canvas gets the same nodes and
  // edges again.
  const graph = useMemo(() => firstOf(WHOLE, count), [count])
  return (
    <>
      <Button onClick={() => setCount(1)}>Let it arrive again</Button>
      <Switch checked={isEdited} onCheckedChange={setEdited} aria-label="An agent goes on changing it" />
      An agent goes on changing it
      <GraphSample {...graph} arrangement={{ opening: { settled: isWhole } }} />
    </>
  )
}

const SHARED = treeOf(12, 3)

export default () => (
  <>
    <Example title="Piece by piece">
      <Arriving />
    </Example>
    <Example title="Two canvases over one store" note="Move a box in each, and load the page again: both have stayed.">
      <GraphSample {...SHARED} name="shared" height={320} />
      <GraphSample {...SHARED} name="shared" height={320} />
    </Example>
  </>
)
