/*
 * Puts pickers, light tables and row actions on one page, under a provider that gets its
 * configuration from a single records store. The pickers keep their values in small components of
 * their own, such as People and Relation, so each works apart from the others. The tables share
 * ORDERS, COLUMNS and idOf, and differ in density, content and read state. The action rows draw on
 * the same few action objects, most of which only call work.
 */
import { type LiteColumn, LiteTable } from '@quendal/design-system/lite-table'
import { type IconAction, mergeActionSlots, TableIconActions } from '@quendal/design-system/row-actions'
import { RowBrivelLauncher } from '@quendal/design-system/row-brivel-launcher'
import { CopyGlyph, ExternalLinkGlyph, EyeGlyph, PencilGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { type PickItem, PickOrAdd } from '@quendal/records-ui/pick-or-add'
import { RecordsProvider } from '@quendal/records-ui/reads'
import { RecordAddressPick, RelationFieldPick } from '@quendal/records-ui/record-entry'
import { TableChooser } from '@quendal/records-ui/record-picker'
import RecordPickerBody from '@quendal/records-ui/record-picker/record-picker-body'
import { useState } from 'react'
import { Example } from '../../example'
import { recordsStore } from '../../records-store'
import { FiveHundred, LONG_NAME, work } from '../../samples'

export const title = 'Records: pickers, lists and rows'

const COLUMN = 'max-w-2xl flex-col flex-nowrap items-stretch'

const PEOPLE = ['Ada Lindqvist', 'ben.okafor@northwind.example', 'Dr. Cleo Marsh', LONG_NAME, 'ميناء لشبونة']

/**
 * Holds the whole state of the picker: the known people, the picked names, the search and whether
 * it is open. A name serves as id and label alike, so names have to be unique. The chips come from
 * picked and not from the filtered list, so a picked person stays visible while the search hides
 * their row.
 */
function People() {
  const [open, setOpen] = useState(false)
  const [search, setSearch] = useState('')
  const [picked, setPicked] = useState(['Ada Lindqvist'])
  const [people, setPeople] = useState(PEOPLE)
  // Adds the name if it is absent and takes it out if it is there. Both the list and the chips'
  // remove buttons use it. It works on the state before, so calls in a row build on each other.
  const toggle = (name: string) =>
    setPicked((before) => (before.includes(name) ? before.filter((one) => one !== name) : [...before, name]))
  // Puts a new name at the end of the people, picks it through toggle, and clears the search so
  // that the full list shows again.
  const add = (name: string) => {
    setPeople((before) => [...before, name])
    toggle(name)
    setSearch('')
  }
  // Compares without regard to case or outer spaces: " ADA " finds Ada Lindqvist. An empty search
  // matches everyone, since each string includes the empty one.
  const listed = people.filter((name) => name.toLowerCase().includes(search.trim().toLowerCase()))
  return (
    <PickOrAdd
      multi
      triggerLabel="People"
      triggerText={picked.length > 0 ? `People: ${picked.length}` : 'Pick people'}
      open={open}
      onOpenChange={setOpen}
      search={search}
      onSearch={setSearch}
      items={listed.map((name): PickItem => ({ id: name, label: name, picked: picked.includes(name), person: true }))}
      onPick={toggle}
      chips={picked.map((name) => ({ id: name, label: name, person: true, onRemove: () => toggle(name) }))}
      add={search.trim() ? { label: `Invite ${search.trim()}`, onAdd: () => add(search.trim()) } : undefined}
    />
  )
}

/**
 * The field's type is taken from RelationFieldPick itself, so it follows that component. The value
 * starts as null, for nothing chosen, and is passed on without being looked into.
 */
function Relation({ field }: { field: Parameters<typeof RelationFieldPick>[0]['field'] }) {
  const [value, setValue] = useState<unknown>(null)
  return <RelationFieldPick field={field} value={value} onChange={setValue} />
}

interface Order {
  readonly id: string
  readonly client: string
  readonly total: number | null
  readonly due: Date
  readonly more: unknown
}

/**
 * Twelve orders with a few odd ones among them. Index 1 gives Client 8 and 37 * 12.5 = 462.5.
 * Index 2 holds an object where the others hold a list, index 3 has the long name, and index 5 has
 * no total. Index 0 has a total of zero, to be told apart from that null.
 */
const ORDERS: Order[] = Array.from({ length: 12 }, (_, index) => ({
  id: `A-${index + 1}`,
  client: index === 3 ? LONG_NAME : `Client ${((index * 7) % 12) + 1}`,
  total: index === 5 ? null : ((index * 37) % 100) * 12.5,
  due: new Date(Date.UTC(2026, index, 9)),
  more: index === 2 ? { crates: 3, fragile: true } : ['Sails', 'Ropes'],
}))

/**
 * The extra properties are spread last, so they can replace the defaults, the click handler
 * included.
 */
const action = (id: string, label: string, icon: IconAction['icon'], more: Partial<IconAction> = {}): IconAction => ({
  id,
  label,
  icon,
  onClick: work,
  ...more,
})
const EDIT = action('edit', 'Edit', PencilGlyph)
const SHARE = action('share', 'Share', ExternalLinkGlyph)
const DELETE = action('delete', 'Delete', Trash2Glyph, { tone: 'destructive' })
const DOORS = [action('look', 'Quick look', EyeGlyph)]
/**
 * The sets differ in length and content. Every row is drawn with slots merged from all of ROWS, so
 * the layout takes account of actions that a single row lacks.
 */
const ROWS = [[EDIT, DELETE], [EDIT, SHARE, DELETE], [SHARE]]

/**
 * The due dates are made at midnight UTC and must be shown in UTC too; in a zone west of it the
 * 9th would otherwise read as the 8th. The column "Holds" does not open its row when pressed.
 */
const COLUMNS: LiteColumn<Order>[] = [
  { accessorKey: 'client', header: 'Client' },
  { accessorKey: 'total', header: 'Total', align: 'right', defaultSortDirection: 'desc', helpText: 'Without taxes.' },
  { accessorKey: 'due', header: 'Due', cell: ({ due }) => due.toLocaleDateString('en', { timeZone: 'UTC' }) },
  { accessorKey: 'more', header: 'Holds', opensRow: false },
]
const idOf = ({ id }: Order) => id

/**
 * Keeps the opened and the checked rows as ids, the same ones idOf gives the table, so neither
 * depends on a row's position. The column of actions is added here and not in COLUMNS, because the
 * other tables use those columns without it.
 */
function Orders() {
  const [opened, setOpened] = useState<string>()
  const [checked, setChecked] = useState<readonly string[]>([])
  return (
    <LiteTable
      data={ORDERS}
      columns={[...COLUMNS, { id: 'do', customActions: () => <TableIconActions actions={[EDIT]} /> }]}
      getRowId={idOf}
      onRowOpen={({ id }) => setOpened(id)}
      selectedKey={opened ?? null}
      showMore={5}
      ariaLabel="Orders"
      selection={{
        has: (id) => checked.includes(id),
        // Hands over a new array each time, as React would skip the render if the old one were
        // changed in place.
        toggle: (id) => setChecked(checked.includes(id) ? checked.filter((one) => one !== id) : [...checked, id]),
      }}
    />
  )
}

export default function PickersAndLists() {
  // recordsStore is passed without being called: React runs it once on the first render and keeps
  // the result, so the provider and the pickers see one store for as long as the page is mounted.
  const [store] = useState(recordsStore)
  return (
    <RecordsProvider config={store.config}>
      <Example title="Pick or add">
        <People />
      </Example>
      <Example title="Records in a field" className={COLUMN}>
        <Relation field={{ id: 'a', key: 'customer', label: 'Customer', relation_target: store.customers.id }} />
        <Relation
          field={{
            id: 'b',
            key: 'related',
            label: 'Related',
            relation_target: store.customers.id,
            config: { target_mode: 'several', target_tables: [store.orders.id] },
            multi: true,
            relation_max: 3,
          }}
        />
        <Relation field={{ id: 'c', key: 'nowhere', label: 'Nowhere' }} />
        <RecordAddressPick tableId={store.orders.id} onChange={work} />
      </Example>
      <Example title="A table, and a record of it" className={COLUMN}>
        <TableChooser dataSource={store.dataSource} onChange={work} />
        <RecordPickerBody onPick={work} onCancel={work} />
      </Example>
      <Example title="A light table" className="block">
        <Orders />
      </Example>
      <Example title="Dense, cut and mono; empty; not read again" className="flex-col flex-nowrap items-stretch">
        <LiteTable
          data={ORDERS.slice(0, 4)}
          columns={COLUMNS}
          getRowId={idOf}
          density="condensed"
          font="mono"
          cells="truncate"
          copyRows="hover"
          mobile="scroll"
          read={{ status: 'error', error: true, what: 'the orders', onRetry: work, hasData: true }}
        />
        <LiteTable data={[]} columns={COLUMNS} getRowId={idOf} />
        <LiteTable data={[]} columns={COLUMNS} getRowId={idOf} read={{ status: 'error', what: 'the orders' }} />
      </Example>
      <Example title="Actions of rows" className="flex-col flex-nowrap items-start">
        {ROWS.map((actions, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows stay.
          <span key={index} className="inline-flex">
            <TableIconActions actions={actions} slots={mergeActionSlots(ROWS)} />
          </span>
        ))}
        <span className="inline-flex">
          <TableIconActions actions={[action('copy', 'Copy', CopyGlyph, { variant: 'default' })]} doors={DOORS} />
        </span>
        <RowBrivelLauncher copy={{ data: ORDERS[0], dataType: 'Order', label: 'A-1' }} placement="menu" controls={{}}>
          <span className="inline-flex">
            <TableIconActions hostsCopy actions={ROWS[1] ?? []} inline={1} />
          </span>
        </RowBrivelLauncher>
      </Example>
      <FiveHundred draw={() => <TableIconActions actions={[EDIT, DELETE]} />} />
    </RecordsProvider>
  )
}
