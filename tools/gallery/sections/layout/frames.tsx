/*
 * Shows panes that share a width: a list beside its order, details beside a text, and a canvas of
 * columns. Each sample stands in a box of fixed height, which the panes fill. The first split has
 * an `autosaveId` and so keeps its width between visits; the second has none.
 */
import { CanvasLayout, ResizableSplit } from '@quendal/design-system/resizable'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Splits and canvases'

/**
 * The long name tests the cut: the buttons take the full width and `truncate` ends a text that
 * does not fit.
 */
const ORDERS = ['Order 4711', 'Order 4712', LONG_NAME]

const Orders = () => (
  <ul className="flex flex-col p-2">
    {ORDERS.map((order) => (
      <li key={order}>
        <button type="button" className="focus-ring w-full truncate rounded-lg px-2 py-1 text-start hover:bg-accent">
          {order}
        </button>
      </li>
    ))}
  </ul>
)

/**
 * Takes its size from the parent, so it needs one with a height.
 */
const Pane = ({ name }: { name: string }) => <div className="size-full rounded-lg border bg-card p-3">{name}</div>

/**
 * Two panels share the left column, and the right has one. The id of each panel is also the text
 * in it, which shows where a panel went after it was moved.
 */
const CANVAS = [
  { id: 'left', panels: ['Files', 'Search'].map((id) => ({ id, node: <Pane name={id} /> })) },
  { id: 'right', panels: [{ id: 'Page', node: <Pane name="Page" /> }] },
]

/**
 * The height is set here because percentage heights inside need a fixed one to measure against;
 * `overflow-hidden` keeps the panes within the round corners.
 */
const FRAME = 'h-56 w-full overflow-hidden rounded-group border'

/**
 * In the second split the details are still handed in as `leading`, and `side` puts them at the
 * other end. There `narrow` names the pane that is left on a phone, which is the text.
 */
export default function Frames() {
  return (
    <>
      <Example title="A list beside its order" note="Drag the line. The page remembers the width.">
        <div className={FRAME}>
          <ResizableSplit
            autosaveId="gallery"
            leading={<Orders />}
            handleLabel="Resize the orders"
            leadingLabel="Orders"
            trailingLabel="Order"
          >
            <p className="p-4">Each order leaves the house on the day after it came in.</p>
          </ResizableSplit>
        </div>
      </Example>
      <Example title="Details on the other side" note="A phone shows the text alone.">
        <div className={FRAME}>
          <ResizableSplit
            side="trailing"
            narrow="trailing"
            leading={<p className="p-4">Details</p>}
            handleLabel="Resize the details"
            leadingLabel="Details"
            trailingLabel="Text"
          >
            <p className="p-4">Text</p>
          </ResizableSplit>
        </div>
      </Example>
      <Example title="A canvas">
        <div className="h-72 w-full">
          <CanvasLayout columns={CANVAS} />
        </div>
      </Example>
    </>
  )
}
