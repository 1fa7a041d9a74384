/*
 * Shows an orders table in two sizes, then collapsible headers, a small tree and an empty list.
 * The table is drawn from a constant and its checkboxes keep their own state. One boolean drives
 * every disclosure and tree toggle, so pressing any of them flips them all. The tree rows
 * themselves are always drawn, as the boolean reaches only their toggles.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import { DisclosureHeader, TreeDisclosure, treeIndentStyle } from '@quendal/design-system/disclosure'
import {
  ListEmptyState,
  Table,
  TableBody,
  TableCaption,
  TableCell,
  TableFooter,
  TableHead,
  TableHeader,
  TableRow,
} from '@quendal/design-system/table'
import { TableScrollButtons } from '@quendal/design-system/table/scroll-buttons'
import { StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Tables, disclosures and empty lists'

/**
 * The footer total is written by hand, not summed: 1,250.00 and 80.00 make the 1,330.00 shown
 * there. A change to an order has to be carried over to it. The long client name is there to try
 * the clamped cell.
 */
const ORDERS = [
  { id: 'A-1', client: 'Northwind', total: '1,250.00' },
  { id: 'A-2', client: LONG_NAME, total: '80.00' },
]

/**
 * Three rules tie the markup together. The first row's selected state and its ticked checkbox both
 * come from index 0, but the checkbox is uncontrolled, so clicking it later leaves the row's state
 * as it was. The footer label spans two columns, the checkbox and the client, which puts the sum
 * under Total. In the tree, the position in the array is the depth: 'Settings' at 0 and 'Colours'
 * at 1 can expand, while 'Accent' at 2 is a leaf.
 */
export default function Tables() {
  // Starts open, so the expanded look is the first one seen.
  const [open, setOpen] = useState(true)
  return (
    <>
      <Example title="Table" className="block">
        {['md', 'sm'].map((size) => (
          <Table key={size} size={size} text={size === 'sm' ? 'small' : 'body'}>
            <TableCaption>Orders, {size}</TableCaption>
            <TableHeader>
              <TableRow flat>
                <TableHead width="xs">
                  <Checkbox aria-label="All" />
                </TableHead>
                <TableHead>Client</TableHead>
                <TableHead>Total</TableHead>
              </TableRow>
            </TableHeader>
            <TableBody>
              {ORDERS.map(({ id, client, total }, index) => (
                <TableRow key={id} data-state={index === 0 ? 'selected' : undefined}>
                  <TableCell>
                    <Checkbox aria-label={id} defaultChecked={index === 0} />
                  </TableCell>
                  <TableCell clamp="lg" emphasis>
                    {client}
                  </TableCell>
                  <TableCell numeric>{total}</TableCell>
                </TableRow>
              ))}
            </TableBody>
            <TableFooter>
              <TableRow>
                <TableCell colSpan={2}>Total</TableCell>
                <TableCell numeric>1,330.00</TableCell>
              </TableRow>
            </TableFooter>
          </Table>
        ))}
        <TableScrollButtons canScrollLeft={false} canScrollRight scroll={() => {}} />
      </Example>
      <Example title="Disclosures" className="grid gap-4 sm:grid-cols-2">
        <div>
          {['start', 'end', 'none'].map((chevron) => (
            <DisclosureHeader
              key={chevron}
              chevron={chevron}
              open={open}
              onClick={() => setOpen(!open)}
              icon={<StarGlyph />}
              glyphTone="warning"
              title="Starred"
              line={chevron === 'end' ? 'What you come back to' : undefined}
              meta={3}
            />
          ))}
        </div>
        <div>
          {['Settings', 'Colours', 'Accent'].map((name, depth) => (
            <div key={name} className="flex h-7 items-center" style={treeIndentStyle(depth)}>
              {name}
              <TreeDisclosure expandable={depth < 2} expanded={open} label={name} onToggle={() => setOpen(!open)} />
            </div>
          ))}
        </div>
      </Example>
      <Example title="An empty list" className="block">
        <ListEmptyState
          emptyState={{
            icon: <StarGlyph />,
            title: 'No orders yet',
            description: 'They come by mail.',
            action: <Button>Add one</Button>,
          }}
        />
      </Example>
    </>
  )
}
