/*
 * Draws the cards and group headings of a table one by one, without the table around them. Cells
 * get their text from the shared column definitions through one helper, while record cards and
 * group totals use fixed sample text. Selection of the row cards and folding of the groups are
 * real state. The same group heads feed both the table and the cards at the end, so folding a
 * group in one place folds it in the other.
 */
import { cellValue, columnsById, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { RecordCard } from '@quendal/data-table/table/cards/record-card'
import { RowCard } from '@quendal/data-table/table/cards/row-card'
import { cardColumns } from '@quendal/data-table/table/cards/row-facts'
import { GroupCard } from '@quendal/data-table/table/groups/group-card'
import { groupCountSentence } from '@quendal/data-table/table/groups/group-count-sentence'
import { GroupRow } from '@quendal/data-table/table/groups/group-row'
import { Button } from '@quendal/design-system/control-button'
import { CopyGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Tables: cards and groups'

const KNOWN = columnsById(ORDER_COLUMNS)

/**
 * Takes the formatter's text if there is one and falls back to the plain value. An id without a
 * column gives an empty string, and so does a null value for which the formatter has no text. A
 * formatted empty string is kept, since ?? replaces only null and undefined.
 */
function cellOf(order: Order, id: string): string {
  const column = KNOWN.get(id)
  const value = column && cellValue(order, column)
  return (column && formatCellValue(column, value)?.text) ?? String(value ?? '')
}

/**
 * The three cards share one list of selected ids, so several can be selected at once.
 */
function OrderCards() {
  const [selected, setSelected] = useState<readonly string[]>([])
  return ORDERS.slice(0, 3).map((order) => (
    <div key={order.id} className="rounded-lg border p-3">
      <RowCard
        row={order}
        shown={cardColumns(ORDER_COLUMNS)}
        controls={{
          selectable: true,
          selected: selected.includes(order.id),
          // Makes a new array either way, because React wouldn't render again for the same array
          // changed in place.
          onSelectedChange: (on) =>
            setSelected(on ? [...selected, order.id] : selected.filter((id) => id !== order.id)),
          renderCell: (id) => cellOf(order, id),
        }}
      />
    </div>
  ))
}

/**
 * Each label is also the status by which orders are looked up, so a label that is no status gets a
 * group without rows.
 */
const GROUPS = ['Open', 'Packed', LONG_NAME]

export default function TableCards() {
  // Holds group labels, not positions. Packed starts folded, so both states are visible from the
  // beginning.
  const [collapsed, setCollapsed] = useState<readonly string[]>(['Packed'])
  // Each group takes at most three orders. The source count is made up from the position: 0 for
  // the first group, which || turns into null, then 40 and 80. The first group also shows the
  // half-selected state, which is fixed, as its onToggle does nothing.
  const groups = GROUPS.map((label, place) => {
    const rows = ORDERS.filter(({ status }) => status === label).slice(0, 3)
    return {
      rows,
      head: {
        groupKey: label,
        label,
        summary: groupCountSentence({ rowsOnPage: rows.length, sourceCount: 40 * place || null, scope: 'page' }),
        collapsed: collapsed.includes(label),
        // Adds the label if it is missing and removes it otherwise, so a label is never listed
        // twice by this toggle.
        onToggle: () =>
          setCollapsed(collapsed.includes(label) ? collapsed.filter((key) => key !== label) : [...collapsed, label]),
        select: { state: place === 0 ? ('indeterminate' as const) : false, label: `Select ${label}`, onToggle() {} },
      },
    }
  })
  // In the table, flatMap puts each group row directly before its orders in a single list, so
  // group labels and order ids share one set of keys. A folded group adds only its own row. The
  // empty first cell of an order lines up with leadingCols. Depth alternates 0, 1, 0 in the table,
  // but runs 0, 1, 2 for the cards.
  return (
    <>
      <Example title="Cards of rows" className="grid grid-cols-1 items-start gap-3 sm:grid-cols-2 lg:grid-cols-3">
        <OrderCards />
      </Example>
      <Example title="Cards of records" className="grid grid-cols-1 items-start gap-3 sm:grid-cols-2">
        {[LONG_NAME, 'Northwind'].map((name) => (
          <RecordCard
            key={name}
            title={name}
            selection={{ checked: false, label: `Select ${name}`, onChange() {} }}
            favorite={<Button variant="quiet" icon={<StarGlyph />} aria-label="Favorite" />}
            actions={<Button variant="quiet" icon={<CopyGlyph />} aria-label="Copy" />}
            fields={{
              primary: [{ id: 'total', label: 'Total', value: '$1,250.00' }],
              meta: [{ id: 'placed', label: 'Placed', value: 'Mar 5' }],
              line: [
                { id: 'status', label: 'Status', value: 'Open' },
                { id: 'region', label: 'Region', value: 'North' },
              ],
              details: [{ id: 'notes', label: 'Notes', value: 'Call before delivery' }],
            }}
          />
        ))}
      </Example>
      <Example title="Groups of rows" className="block overflow-x-auto">
        <table className="w-full text-callout">
          <tbody>
            {groups.flatMap(({ head, rows }, place) => [
              <GroupRow
                key={head.groupKey}
                {...head}
                depth={place % 2}
                leadingCols={1}
                cells={['client', 'total'].map((id) => ({
                  id,
                  content: id === 'total' ? '$9,120.00' : undefined,
                  align: 'right',
                  aggregate: true,
                }))}
              />,
              ...(head.collapsed ? [] : rows).map((order) => (
                <tr key={order.id}>
                  <td />
                  {['id', 'client', 'total'].map((id) => (
                    <td key={id} className={id === 'total' ? 'px-2 py-1 text-end tabular-nums' : 'px-2 py-1'}>
                      {cellOf(order, id)}
                    </td>
                  ))}
                </tr>
              )),
            ])}
          </tbody>
        </table>
      </Example>
      <Example title="Groups of cards" className="grid">
        {groups.map(({ head }, depth) => (
          <GroupCard key={head.groupKey} {...head} depth={depth} />
        ))}
      </Example>
    </>
  )
}
