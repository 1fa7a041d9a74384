/*
 * Shows the data table as a tree, a list, a paged source, and in its empty and failed states. The
 * tree, the list and the source each hold the state that the table reports back through callbacks.
 * The remaining examples are fixed and differ mainly in data, read status and empty state. Of
 * these, the failed pair shares one error and differs only in whether there are rows to show.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { HierarchyMove } from '@quendal/data-table/model/settings/editing-settings'
import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import { Button } from '@quendal/design-system/control-button'
import { InboxGlyph } from '@quendal/icons/glyphs'
import { useMemo, useState } from 'react'
import { Example } from '../../example'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Data table: tree, list, source and empty states'

interface Part {
  readonly id: string
  readonly parent: string | null
  readonly pieces: number
}
/**
 * A flat list in which parent names another part's id, and null marks a top-level part. The order
 * of siblings is their order in this array.
 */
const PARTS: readonly Part[] = [
  { id: 'Bicycle', parent: null, pieces: 1 },
  { id: 'Frame', parent: 'Bicycle', pieces: 1 },
  { id: 'Fork', parent: 'Frame', pieces: 1 },
  { id: 'Wheel', parent: 'Bicycle', pieces: 2 },
  { id: 'Spoke', parent: 'Wheel', pieces: 64 },
  { id: 'Bell', parent: null, pieces: 1 },
]

/**
 * Takes the part out, then puts a copy with its new parent before beforeId, or at the end when
 * that is null. Moving 'Wheel' before 'Frame' gives Bicycle, Wheel, Frame, Fork, Spoke, Bell.
 * 'Spoke' needs no change, because it still names 'Wheel' as its parent.
 */
function withMoved(parts: readonly Part[], id: string, { parentId, beforeId }: HierarchyMove): readonly Part[] {
  const moved = parts.find((part) => part.id === id)
  // An unknown id returns the same array, so React sees no change of state.
  if (!moved) return parts
  const others = parts.filter((part) => part.id !== id)
  // The position is looked up after the removal. With 'Frame' moved before 'Bell', the full list
  // says 5 but the shortened one says 4, and using 5 would land it behind 'Bell'.
  const at = beforeId === null ? others.length : others.findIndex((part) => part.id === beforeId)
  // toSpliced returns a new array, which leaves the state and PARTS unmutated.
  return others.toSpliced(at, 0, { ...moved, parent: parentId })
}

function Tree() {
  const [parts, setParts] = useState(PARTS)
  return (
    <OrvekDataTable
      data={parts}
      columns={[
        { accessorKey: 'id', header: 'Part' },
        { accessorKey: 'pieces', header: 'Pieces' },
      ]}
      getRowId={({ id }) => id}
      selection={false}
      hierarchy={{
        parentId: ({ parent }) => parent,
        itemLabel: ({ id }) => id,
        canReparent: ({ id }) => id !== 'Bicycle',
        // The updater form applies each move to the latest list, so two moves in quick succession
        // both count.
        onMove: (id, move) => setParts((before) => withMoved(before, id, move)),
      }}
    />
  )
}

function List() {
  // Opening a row makes it the active one, because onRowOpen writes the id that activeRowId reads.
  const [active, setActive] = useState('SO-10002')
  return (
    <div className="max-w-xs">
      <OrvekDataTable
        data={ORDERS.slice(0, 5)}
        columns={ORDER_COLUMNS}
        getRowId={({ id }) => id}
        presentation="list"
        listItem={{ title: ({ client }) => client }}
        activeRowId={active}
        onRowOpen={({ id }) => setActive(id)}
      />
    </div>
  )
}

const MILLION = 1_000_000
/**
 * Pages count from one, which the row arithmetic in Source depends on.
 */
const FIRST: TableQueryState = {
  page: 1,
  pageSize: 25,
  search: '',
  searchMatchMode: 'contains',
  anyOf: '',
  layeredFilters: [],
  columnFilters: {},
  sort: null,
}

/** The source makes each page when it is asked for. */
function Source() {
  const [state, setState] = useState(FIRST)
  const { page, pageSize } = state
  // Rows depend on page and page size alone, so other changes to the query state reuse the
  // memoized array.
  const rows = useMemo(
    () =>
      Array.from({ length: pageSize }, (_, at): Order => {
        // The zero-based place in the whole source. On page 3 with 25 rows, the row at index 4 has
        // place 54 and gets the id M-55.
        const place = (page - 1) * pageSize + at
        // The samples repeat through the remainder, so the id is replaced to stay unique across
        // pages.
        return { ...(ORDERS[place % ORDERS.length] as Order), id: `M-${place + 1}` }
      }),
    [page, pageSize],
  )
  // The table only ever holds one page, so it needs totalItems to know how far the pages go:
  // 1,000,000 at 25 a page makes 40,000.
  return (
    <OrvekDataTable
      data={rows}
      columns={ORDER_COLUMNS}
      getRowId={({ id }) => id}
      pagination="numbered"
      query={{ mode: 'controlled', state, onStateChange: setState, totalItems: MILLION }}
    />
  )
}

/**
 * Shared by two examples: with no rows it stands for a first read that failed, and with three rows
 * for a refresh that failed.
 */
const failed = { status: 'error', error: new Error('The server is asleep.'), what: 'orders', onRetry() {} }

export default function DataTableFacesSection() {
  const shared = { columns: ORDER_COLUMNS, getRowId: ({ id }: Order) => id, selection: false } as const
  return (
    <>
      <Example title="Rows in rows, moved by their handles">
        <Tree />
      </Example>
      <Example title="A list">
        <List />
      </Example>
      <Example title="A million orders from a source">
        <Source />
      </Example>
      <Example title="Nothing yet, in one line">
        <OrvekDataTable
          {...shared}
          data={[]}
          read={{ status: 'ready' }}
          emptyState={{ title: 'No orders yet', row: true }}
        />
      </Example>
      <Example title="Nothing yet, with a front door">
        <OrvekDataTable
          {...shared}
          data={[]}
          read={{ status: 'ready' }}
          emptyState={{
            title: 'Your orders will be here',
            description: 'They come in by mail, by phone and from the shop.',
            frontDoor: { icon: <InboxGlyph /> },
            action: <Button variant="primary">Add an order</Button>,
          }}
        />
      </Example>
      <Example title="Nothing matches">
        <OrvekDataTable {...shared} data={ORDERS} initialSearch="zebra" />
      </Example>
      <Example title="Could not be read">
        <OrvekDataTable {...shared} data={[]} read={failed} />
      </Example>
      <Example title="Could not be refreshed">
        <OrvekDataTable {...shared} data={ORDERS.slice(0, 3)} read={failed} />
      </Example>
    </>
  )
}
