/*
 * Shows how the canvas copes with 200 and with 2,000 boxes. Both trees are built when the module
 * loads; what waits for the button is the drawing of the large one.
 */
import { Button } from '@quendal/design-system/control-button'
import type { Node } from '@xyflow/react'
import { useState } from 'react'
import { Example } from '../../example'
import { GraphSample, treeOf } from '../../samples/graph'

export const title = 'Graphs: many boxes'

const TEAMS = treeOf(200, 6)
const PEOPLE = treeOf(2000, 8)
/**
 * The data of a node is untyped, hence the `String`. Standing outside the component, the object
 * stays the same from one drawing to the next.
 */
const NAMED = { nameOf: (node: Node) => String(node.data.label) }

/** Only on request: they take seconds, also of whoever looks at the other samples. */
function People() {
  // Goes from false to true and not back: once shown, the boxes stay until the section is left.
  const [isShown, setShown] = useState(false)
  if (!isShown) return <Button onClick={() => setShown(true)}>Show them</Button>
  return <GraphSample {...PEOPLE} name="people" canvas={{ chrome: { minimap: {} } }} />
}

export default () => (
  <>
    <Example title="200 boxes" note="They are shown by their names where cards would be too small.">
      <GraphSample {...TEAMS} name="teams" arrangement={NAMED} />
    </Example>
    <Example title="2,000 boxes">
      <People />
    </Example>
  </>
)
