/*
 * Shows rows of things that can be chosen, ordered or closed: document tabs, the bar for ticked
 * rows, a list to reorder, and tool rails. The parts are controlled, with the state held in the
 * components here. Names serve as ids throughout, so a list in state is a list of strings, and
 * labels and ticks are worked out from it during the render.
 */
import { Button } from '@quendal/design-system/control-button'
import { DocumentTab, DocumentTabs } from '@quendal/design-system/document-tabs'
import { ReorderList } from '@quendal/design-system/reorder-list'
import { RovingGroup } from '@quendal/design-system/roving-group'
import { SelectionBar, useRowSelection } from '@quendal/design-system/selection-bar'
import { ToolRail, type ToolRailItem } from '@quendal/design-system/tool-rail'
import { CopyGlyph, PencilGlyph, SearchGlyph, StarGlyph, TableGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Rows, tools and document tabs'

const FILES = ['Plan', 'Budget', 'Letter']
/**
 * Each inner list is a group on the rail. The icons are given as components and not as elements,
 * so the rail creates them itself. Star shows a tool that is disabled.
 */
const TOOLS: readonly (readonly ToolRailItem[])[] = [
  [
    { id: 'find', label: 'Find', icon: SearchGlyph, shortcut: 'F' },
    { id: 'write', label: 'Write', icon: PencilGlyph },
  ],
  [{ id: 'star', label: 'Star', icon: StarGlyph, disabled: true }],
]

function Documents() {
  // A name is key, value and label of its tab at once. The long one is cut to 60 characters, and
  // with eight tabs the row has enough to run out of room.
  const [ids, setIds] = useState([
    'Start',
    'Orders',
    'Prices',
    LONG_NAME.slice(0, 60),
    'Clients',
    'Map',
    'Mail',
    'Plan',
  ])
  // Names the open tab by its id and is kept apart from the list, so reordering the tabs leaves
  // the same one open. The pinned and the changed tab are also found by name, and keep their marks
  // wherever they are moved.
  const [value, setValue] = useState<string | null>('Orders')
  return (
    <DocumentTabs
      aria-label="Documents"
      value={value}
      onValueChange={setValue}
      onClose={(closed) => setIds(ids.filter((id) => id !== closed))}
      onReorder={setIds}
      onAdd={() => setIds([...ids, `New ${ids.length}`])}
    >
      {ids.map((id) => (
        <DocumentTab
          key={id}
          value={id}
          label={id}
          icon={<TableGlyph />}
          pinned={id === 'Start'}
          dirty={id === 'Prices'}
        />
      ))}
    </DocumentTabs>
  )
}

/**
 * `ticked` and `width` are used here; what is left, such as `compact`, goes on to the bar.
 */
function Selection({ ticked, width, ...props }: { ticked: readonly string[]; width?: number; compact?: boolean }) {
  // A file is its own key, so the names in `FILES` must differ.
  const selection = useRowSelection(FILES, (file) => file)
  // No row can be ticked in this sample, so the given names stand in while the real selection is
  // empty. With `['Plan']` the bar gets one row, and with an empty list it gets none. The other
  // members still come from the hook.
  const shown = { ...selection, rows: selection.rows.length > 0 ? selection.rows : ticked }
  return (
    <div style={{ width }} className="max-w-full">
      <SelectionBar selection={shown} noun="file" plural="files" {...props}>
        <Button icon={<CopyGlyph />}>Copy</Button>
        <Button icon={<StarGlyph />}>Add to the favourites</Button>
        <Button icon={<Trash2Glyph />}>Move to the bin</Button>
      </SelectionBar>
    </div>
  )
}

export default function RowsAndTabs() {
  // Both rails share this value, so a press in one also marks the tool in the other.
  const [tool, setTool] = useState<string | null>('write')
  // Holds the order alone. The ticks are kept apart, so moving a column does not change whether it
  // is shown.
  const [order, setOrder] = useState(['Name', 'Price', LONG_NAME])
  // A new tick is added at the end, so this list is in the order of ticking. It is only asked
  // whether it includes an id; the order on the page comes from the list above.
  const [shown, setShown] = useState<readonly string[]>(['Name'])
  return (
    <>
      <Example title="Document tabs" className="grid grid-cols-1">
        <Documents />
        <DocumentTabs
          aria-label="None"
          value={null}
          onValueChange={() => {}}
          empty="Nothing is open"
          onAdd={() => {}}
        />
      </Example>
      <Example title="Rows that are ticked" className="grid grid-cols-1 gap-3">
        <Selection ticked={[]} />
        <Selection ticked={['Plan']} />
        <Selection ticked={['Plan']} width={420} />
        <Selection ticked={['Plan']} width={300} compact />
      </Example>
      <Example title="Items in an order" className="grid max-w-md grid-cols-1">
        <ReorderList
          aria-label="Columns"
          items={order.map((id) => ({ id, label: id, checked: shown.includes(id) }))}
          onReorder={setOrder}
          onToggle={(id, on) => setShown(on ? [...shown, id] : shown.filter((other) => other !== id))}
        />
      </Example>
      <Example title="Tools" className="flex items-start gap-8">
        <ToolRail aria-label="Tools" groups={TOOLS} value={tool} onValueChange={setTool} />
        <ToolRail
          aria-label="More tools"
          groups={TOOLS}
          value={tool}
          onValueChange={setTool}
          orientation="horizontal"
        />
        <RovingGroup aria-label="Text" className="flex gap-1">
          <Button icon={<PencilGlyph />} aria-label="Write" />
          <Button icon={<CopyGlyph />} aria-label="Copy" />
        </RovingGroup>
      </Example>
    </>
  )
}
