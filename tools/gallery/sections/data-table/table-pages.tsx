/*
 * Draws the gallery examples for what surrounds a data table: page footers, failure notes, a
 * toolbar, scope bars, switches, panels, copy buttons and a table with archived rows. Each small
 * component keeps its choices in its own React state, so two copies of one example never influence
 * each other. The constants at module level and the order samples are shared, but are only read.
 * The default export sets the components into titled frames, often several times with different
 * props.
 */
import { OrvekDataTable } from '@quendal/data-table'
import { TablePagination, type TablePaginationProps } from '@quendal/data-table/around/footer/table-pagination'
import { ScopeBar } from '@quendal/data-table/around/lanes/scope-bar'
import { ReadFailureNote, StaleReadNote } from '@quendal/data-table/around/notices/read-notes'
import { TableSearchBox } from '@quendal/data-table/around/search/table-search-box'
import { TableToolbar } from '@quendal/data-table/around/toolbar/table-toolbar'
import { SwitchCell } from '@quendal/data-table/table/cells/switch-cell'
import { GroupingMenu } from '@quendal/data-table/table/groups/grouping-menu'
import { RowSheet } from '@quendal/data-table/table/panels/row-sheet'
import { TableWindow } from '@quendal/data-table/table/panels/table-window'
import { Button } from '@quendal/design-system/control-button'
import { DeferredCopyButtons } from '@quendal/design-system/copy-buttons'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'
import { ORDER_COLUMNS, ORDERS, type Order } from './orders'

export const title = 'Tables: pages and what stands around them'

/**
 * ArchivedOrders names its rows with this id and stores the same id when a row is restored, so
 * both must stay the same field.
 */
const orderId = ({ id }: Order) => id
const failure = new Error('The network is gone')

/**
 * Keeps page and size itself, but spreads the given props last, so a prop from the caller wins
 * over the state and over the sample's total. With a total of 7 the footer still starts on page 2
 * at 25 a page, although 7 items fill one page only.
 */
function Footer(props: Partial<TablePaginationProps>) {
  // Page and size form one state, so a new size can return to page 1 in the same update. On page 2
  // with 25 a page the footer stands at items 26 to 50; after a change to 100 a page it stands at
  // page 1.
  const [[page, size], setPlace] = useState([2, 25])
  return (
    <TablePagination
      totalItems={ORDERS.length}
      currentPage={page}
      itemsPerPage={size}
      onPageChange={(next) => setPlace([next, size])}
      onItemsPerPageChange={(next) => setPlace([1, next])}
      {...props}
    />
  )
}

const SCOPES = [
  { id: 'all', label: 'All' },
  { id: 'id', label: 'ID' },
  { id: 'name', label: 'Name' },
]
/**
 * The value is the label in lower case, so 'Status' gives the value 'status'. Toolbar starts with
 * exactly that string, so a renamed label needs a new start value there.
 */
const GROUPINGS = ['Status', 'Region', 'Client'].map((label) => ({ value: label.toLowerCase(), label }))

/**
 * Holds the state of the search box and the grouping menu, which get their values and setters from
 * here. The state feeds these controls only: the count stays the number of all sample orders,
 * whatever is typed or chosen.
 */
function Toolbar({ name }: { name: string }) {
  const [search, setSearch] = useState('')
  const [scope, setScope] = useState('all')
  // Null stands beside the option values in this type, so that the menu can also report that
  // nothing is grouped.
  const [grouping, setGrouping] = useState<string | null>('status')
  // Holds group keys, not grouping values. Of the two keys given to the menu, 'Open' starts in
  // this list and 'Packed' does not.
  const [collapsed, setCollapsed] = useState<readonly string[]>(['Open'])
  return (
    <div className="w-full min-w-0">
      <TableToolbar
        title={name}
        count={{ value: ORDERS.length, label: 'orders' }}
        search={
          <TableSearchBox
            value={search}
            onChange={setSearch}
            scope={scope}
            onScopeChange={setScope}
            scopes={SCOPES}
            placeholder="Search orders…"
          />
        }
        actions={<Button variant="outline">Add</Button>}
      >
        <GroupingMenu
          value={grouping}
          options={GROUPINGS}
          onChange={setGrouping}
          groupKeys={['Open', 'Packed']}
          collapsed={collapsed}
          onCollapsedChange={setCollapsed}
        />
      </TableToolbar>
    </div>
  )
}

/**
 * The first lane has a value but no label. The others use the status as value and label alike, and
 * the value must be spelled as in the orders, because RECORDS returns the bare status as the lane.
 */
const LANES = [
  { value: 'all' },
  ...['Open', 'Packed', 'Shipped', 'Delivered', 'Returned'].map((status) => ({ value: status, label: status })),
]
/**
 * Made once outside the component, so that ScopeBar gets the same object at each render. An order
 * with the status 'Open' yields ['Open'], a list of one, and the lane 'all' is not added here.
 */
const RECORDS = { rows: ORDERS, lanesOf: ({ status }: Order) => [status] }
const ORGANIZATION = {
  label: 'Organization',
  value: 'northwind',
  options: [
    { value: 'northwind', label: 'Northwind' },
    { value: 'harbor', label: 'Harbor' },
  ],
}

/**
 * The lane is kept per copy, so the dropdown and the adaptive bar can stand on different lanes at
 * the same time.
 */
function Scopes({ presentation }: { presentation: 'dropdown' | 'adaptive' }) {
  const [lane, setLane] = useState('all')
  return (
    <div className="w-full min-w-0">
      <ScopeBar
        lanes={LANES}
        records={RECORDS}
        value={lane}
        onChange={setLane}
        organization={ORGANIZATION}
        presentation={presentation}
      />
    </div>
  )
}

/**
 * Resolves after a second and a half and never rejects. It serves as the retry of the failure
 * notes and as the time that a switch needs to save.
 */
const waits = () => new Promise((resolve) => setTimeout(resolve, 1500))
/**
 * A function rather than one ready promise: the rejection comes into being when the switch calls
 * it. A rejected promise made while the module loads would be reported as unhandled.
 */
const refuses = () => Promise.reject(new Error('Only editors may change this'))

/**
 * The first three switches read the same state, so saving "Notify" or "Favorite" changes all
 * three. "Locked" has no change handler and gives its reason as the result of disabled, while
 * "Refused" is on for good and each attempt to change it rejects.
 */
function Switches() {
  const [isOn, setIsOn] = useState(false)
  const checked = () => isOn
  // The returned promise stays pending until the wait is over, and only then does the state
  // change, so checked still answers with the old value meanwhile. The row is not used, since the
  // switches are drawn with a null row.
  const onChange = async (_row: unknown, next: boolean) => {
    await waits()
    // Stores the value that was asked for instead of reversing isOn, which could be out of date
    // after the wait.
    setIsOn(next)
  }
  return (
    <>
      <SwitchCell name="Notify" row={null} definition={{ checked, onChange }} />
      <SwitchCell name="Favorite" row={null} definition={{ checked, onChange, mark: { icon: StarGlyph } }} />
      <SwitchCell name="Locked" row={null} definition={{ checked, disabled: () => 'Closed orders stay as they are' }} />
      <SwitchCell name="Refused" row={null} definition={{ checked: () => true, onChange: refuses }} />
    </>
  )
}

/**
 * One state with the values 'sheet', 'window' and undefined rules out that both panels are open
 * together. A panel is mounted only while its value is set, so closing it also discards whatever
 * state it held.
 */
function Panels() {
  const [open, setOpen] = useState<'sheet' | 'window'>()
  const close = () => setOpen(undefined)
  return (
    <>
      <Button variant="outline" onClick={() => setOpen('sheet')}>
        Beside the table
      </Button>
      <Button variant="outline" onClick={() => setOpen('window')}>
        In a window
      </Button>
      {open === 'sheet' && (
        <RowSheet title={LONG_NAME} description="An order of Northwind" onClose={close}>
          <p>What the order says.</p>
        </RowSheet>
      )}
      {open === 'window' && (
        <TableWindow title="Order 1042" sidebar={<p>Sections</p>} onClose={close}>
          <p>What the order says.</p>
        </TableWindow>
      )}
    </>
  )
}

/**
 * Handed to the copy buttons through the value of OrvekDataTableHost. The cast to never at that
 * place switches off the type check, so the compiler will not tell when these props and those of
 * the caller drift apart.
 */
function CopyControls({ label }: { label: string }) {
  return (
    <Button variant="outline" data-brivel-trigger="outline">
      {`Copy ${label}`}
    </Button>
  )
}

/**
 * Restoring leaves the order itself untouched: its status stays 'Returned', and only its id is
 * remembered here. The list lives as long as the component, so mounting it again archives the same
 * orders anew.
 */
function ArchivedOrders() {
  const [restored, setRestored] = useState<readonly string[]>([])
  return (
    <OrvekDataTable
      tableId="archived-orders"
      data={ORDERS}
      columns={ORDER_COLUMNS}
      getRowId={orderId}
      pagination="numbered"
      pageSize={10}
      archived={{
        // Both conditions are needed. A returned order counts as archived until its id is in the
        // list, and an order with another status never does.
        isArchived: ({ id, status }) => status === 'Returned' && !restored.includes(id),
        // Builds a new array, because React skips the render when a setter gets the same
        // reference, as it would after a push.
        onRestore: ({ id }) => setRestored([...restored, id]),
      }}
    />
  )
}

/**
 * The grids use minmax(0,1fr) because a plain 1fr column does not shrink below its content, so a
 * long name could widen the frame instead of being cut or wrapped. The footers run through a known
 * total, an empty one, an unknown one, a loading and a failed count, and progressive loading.
 */
export default function TablePagesSection() {
  return (
    <>
      <Example title="Pages" className="grid grid-cols-[minmax(0,1fr)]">
        <Footer />
        <Footer totalItems={7} />
        <Footer totalItems={0} />
        <Footer unknownTotal={{ hasNextPage: true, pageRowCount: 25 }} />
        <Footer isFetching countUnavailable="loading" />
        <Footer countUnavailable="failed" layoutType="flex" />
        <Footer progressive={{ shownCount: 50, loadedCount: 3000, hasMore: true, onShowMore() {} }} />
      </Example>
      <Example title="Reads that failed" className="grid grid-cols-[minmax(0,1fr)]">
        <ReadFailureNote what="orders" error={failure} onRetry={waits} />
        <ReadFailureNote what="orders" />
        <StaleReadNote what="orders" error={failure} onRetry={waits} />
      </Example>
      <Example title="Toolbar" className="grid grid-cols-[minmax(0,1fr)]">
        <Toolbar name="Orders" />
        <Toolbar name={LONG_NAME} />
      </Example>
      <Example title="Scopes" className="grid grid-cols-[minmax(0,1fr)]">
        <Scopes presentation="adaptive" />
        <Scopes presentation="dropdown" />
      </Example>
      <Example title="Switches that save themselves">
        <Switches />
      </Example>
      <Example title="Panels">
        <Panels />
      </Example>
      <Example title="Copy buttons">
        <OrvekDataTableHost value={{ CopyControls: CopyControls as never }}>
          {(['transparent', 'glass', 'outline'] as const).map((variant) => (
            <DeferredCopyButtons key={variant} sourceId={variant} label={variant} triggerVariant={variant} />
          ))}
        </OrvekDataTableHost>
      </Example>
      <Example title="Archived rows, on numbered pages" className="block">
        <ArchivedOrders />
      </Example>
    </>
  )
}
