/*
 * Draws the table in a browser and checks what the end of a row offers: which buttons stand there,
 * in which order, and what they open or copy. The tests share two orders and a bare table, to
 * which each adds the props of its case. What a row offers is polled for rather than read once,
 * since the table measures its box before its layout settles.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { CopyControlsSettings } from '@quendal/design-system/copy-buttons'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { BookmarkGlyph } from '@quendal/icons/glyphs'
import { resizePage } from '@quendal/testing/page-size'
import { expect, test, vi } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Order {
  readonly id: string
  readonly client: string
  readonly city: string
}
const ORDERS: readonly Order[] = [
  { id: 'o1', client: 'Acme', city: 'Oslo' },
  { id: 'o2', client: 'Dune', city: 'Rome' },
]
const COLUMNS: readonly TableColumn<Order>[] = [
  { accessorKey: 'client', header: 'Client' },
  { accessorKey: 'city', header: 'City' },
]
const orderId = ({ id }: Order) => id

/**
 * Toolbar and selection are off, so that a row holds few buttons beside those under test. The
 * spread comes last: a test that passes selection as undefined replaces the false here and gets
 * the table's own default, with rows that can be ticked.
 */
const Orders = (props: Partial<OrvekDataTableProps<Order>>) => (
  <OrvekDataTable data={ORDERS} columns={COLUMNS} getRowId={orderId} showToolbar={false} selection={false} {...props} />
)

/**
 * The row is looked up at once, without waiting, so it must be drawn before this is called.
 */
const rowOf = (id: string) => page.elementLocator(document.querySelector(`tr[data-row-id="${id}"]`) as HTMLElement)
/**
 * Labels come in document order, which makes the order of the buttons part of what is tested. A
 * button without an aria-label gives null.
 */
const buttonsOf = (id: string) =>
  [...document.querySelectorAll(`tr[data-row-id="${id}"] :is(button, a)`)].map((one) => one.getAttribute('aria-label'))

// Each case names the whole list, so a door too many fails as well. In the last one, the action
// brings in the menu, and the page keeps its own button between the two.
test.for<[what: string, props: Partial<OrvekDataTableProps<Order>>, buttons: readonly string[]]>([
  ['a window', {}, ['Open in window']],
  ['details', { rowClick: 'detail' }, ['Open in side panel']],
  ['a page', { getRowHref: ({ id }) => `/orders/${id}` }, ['Open full page']],
  ['a script, which is no page', { getRowHref: () => 'javascript:alert(1)', rowClick: 'none' }, []],
  ['nothing', { rowClick: 'none' }, []],
  [
    'a page, and has an action',
    {
      rowClick: 'page',
      getRowHref: ({ id }) => `/orders/${id}`,
      rowActions: () => [{ id: 'pin', label: 'Pin', icon: BookmarkGlyph, onClick() {} }],
    },
    ['Pin', 'Open full page', 'More actions'],
  ],
])('a row that leads to %s offers its ways', async ([, props, buttons]) => {
  await render(<Orders {...props} />)
  await expect.poll(() => buttonsOf('o1')).toEqual(buttons)
})

// A card offers no window button, since a press on the card opens it, so its list is shorter. The
// widths of 1000 and 500 decide which of the two forms is drawn.
test.each([
  ['row', 1000, ['Select this row', 'Edit Client', 'Pin', 'Open in window']],
  ['card', 500, ['Select row', 'Edit Client', 'Pin']],
])('each control of a %s says which one it belongs to', async (_what, width, names) => {
  await resizePage(width)
  const client = { accessorKey: 'client', header: 'Client', editable: 'string' } as const
  const actions = () => [{ id: 'pin', label: 'Pin', icon: BookmarkGlyph, onClick() {} }]
  await render(
    <Orders columns={[client]} selection={undefined} editing={{ enabled: true, onSave() {} }} rowActions={actions} />,
  )
  for (const name of names) {
    // The matches follow the order of the rows: the first belongs to Acme and the second to Dune.
    // Those names are the values of the only column, which tell equal buttons apart.
    const [first, second] = page.getByLabelText(name).all()
    await expect.element(first as Locator).toHaveAccessibleDescription('Acme')
    await expect.element(second as Locator).toHaveAccessibleDescription('Dune')
  }
})

test('an action gets its row, and its newest word shows at once', async () => {
  const onClick = vi.fn()
  // Each call makes a new function, as hosts do that write theirs inline. Data and columns stay
  // the same, so the new label can only arrive through what the table offers its rows.
  const withWord = (label: string) => (
    <Orders rowActions={({ id }) => [{ id: 'pin', label, icon: BookmarkGlyph, onClick: () => onClick(id) }]} />
  )
  const { rerender } = await render(withWord('Pin'))
  await click(rowOf('o2').getByRole('button', { name: 'Pin', exact: true }))
  expect(onClick).toHaveBeenCalledExactlyOnceWith('o2')
  await rerender(withWord('Unpin'))
  // The action stands before the window door, so it is the first label of the row.
  await expect.poll(() => buttonsOf('o2')[0]).toBe('Unpin')
  // Row clicks are left at their default here, which opens a window. A press on the action that
  // also counted as one on the row would leave a dialog open.
  expect(page.getByRole('dialog').elements()).toHaveLength(0)
})

test('the copy of a row goes into its menu, also where it has no actions', async () => {
  const warned = vi.spyOn(console, 'warn')
  const CopyControls = () => <span>copies</span>
  await render(
    <OrvekDataTableHost value={{ CopyControls, defaultCopyPlacement: 'menu' }}>
      <Orders rowClick="none" />
    </OrvekDataTableHost>,
  )
  // With neither actions nor doors, the copy alone is reason enough for the menu.
  await expect.poll(() => buttonsOf('o1')).toEqual(['More actions'])
  // Other warnings are let through; only one that names this setting fails the test.
  expect(warned.mock.calls.filter(([text]) => String(text).includes('rowCopyPlacement'))).toEqual([])
  warned.mockRestore()
})

// Saving succeeds without the host passing new data, so the rows it hands over still say Acme. The
// copied "Acme!" must therefore come from what the table remembers of the save.
test('what was saved is copied, also before its row comes anew', async () => {
  const [onSave, copied] = [vi.fn(async () => {}), vi.fn()]
  // Stands in for the host's copy buttons and shows its source as its text, by which the test
  // finds the one for the view. The data is asked for at the press, not at the draw.
  const CopyControls = ({ sourceId, agent }: CopyControlsSettings) => (
    <button type="button" onClick={() => copied(agent?.().data)}>
      {sourceId}
    </button>
  )
  const columns = COLUMNS.map((column) => ({ ...column, editable: 'string' as const }))
  await render(
    <OrvekDataTableHost value={{ CopyControls, defaultCopyPlacement: 'menu' }}>
      <Orders tableId="copied" columns={columns} editing={{ enabled: true, autoSave: true, onSave }} showToolbar />
    </OrvekDataTableHost>,
  )
  await click(named('button', 'Edit Client').first())
  await userEvent.keyboard('!{Enter}')
  // Copying waits for this message, or it might run before the save has ended.
  await expect.element(page.getByText('Change saved')).toBeVisible()
  await click(button('copied:view'))
  // The first index takes the argument of the last call, the second its first row. The id is
  // missing from the result because it is no column.
  expect(copied.mock.lastCall?.[0]?.[0]).toEqual({ client: 'Acme!', city: 'Oslo' })
})

// No host column is named in the settings, so the last column with custom actions is taken. There
// the doors follow the menu, whereas in a strip of the table's own they stand before it.
test('a column of the host’s own buttons takes in what the table offers', async () => {
  const own = { id: 'own', header: 'Own', customActions: () => <button type="button" aria-label="Call" /> }
  const rowActions = () => [{ id: 'pin', label: 'Pin', icon: BookmarkGlyph, onClick() {} }]
  await render(<Orders columns={[...COLUMNS, own]} rowActions={rowActions} />)
  await expect.poll(() => buttonsOf('o1')).toEqual(['Call', 'Pin', 'More actions', 'Open in window'])
})

// The two cases take different paths: the copy is drawn by the table's own strip, or by the host's
// column that takes it in.
test.for<[where: string, own: readonly TableColumn<Order>[]]>([
  ['by itself', []],
  [
    'beside the host’s own buttons',
    [{ id: 'own', header: '', customActions: () => <button type="button">Call</button> }],
  ],
])('the copy of a row shows only where the pointer is, %s', async ([, own]) => {
  await render(
    <OrvekDataTableHost value={{ CopyControls: () => <span>copies</span>, defaultCopyPlacement: 'inline' }}>
      <Orders columns={[...COLUMNS, ...own]} />
    </OrvekDataTableHost>,
  )
  await userEvent.hover(page.getByText('Acme'))
  const copies = () => [...document.querySelectorAll('td [data-orvek-copy-deferred]')]
  // Both copies are in the page all the time and differ in opacity: 1 for the row of Acme under
  // the pointer, 0 for the other.
  await expect.poll(() => copies().map((copy) => getComputedStyle(copy).opacity)).toEqual(['1', '0'])
})

test('an open row shows its fields, the host’s words first, and Escape closes it', async () => {
  // The added field belongs to no column, so the window holds it back until all fields are asked
  // for. Its label is made from its key.
  await render(<Orders data={[{ ...ORDERS[0], id: 'o1', secret_note: '{"a":1}' } as Order]} />)
  await click(button('Open in window'))
  const dialog = page.getByRole('dialog')
  await expect.element(dialog.getByText('Oslo')).toBeVisible()
  await expect.element(dialog.getByText('Secret Note')).not.toBeInTheDocument()
  await click(dialog.getByRole('button', { name: 'All fields (2)' }))
  await expect.element(dialog.getByText('Secret Note')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
})

// Thirty columns of 300 pixels ask for 9000, far more than the page has, so some must fold. As a
// press on the row leads nowhere, the door offered is the one to the folded details.
test('columns without room show in the details of each row', async () => {
  const columns = [
    ...COLUMNS,
    ...Array.from({ length: 30 }, (_, at) => ({ id: `c${at}`, width: 300, header: `C${at}` })),
  ]
  // Every cell joins city and header, so "Oslo C29" can only be the last column of the first row.
  const wide = columns.map((column) => ({ ...column, accessorFn: ({ city }: Order) => `${city} ${column.header}` }))
  await render(<Orders columns={wide} rowClick="none" />)
  await click(named('button', 'Details').first())
  await expect.element(page.getByRole('dialog').getByText('Oslo C29')).toBeVisible()
  // What still stands in the table isn't repeated.
  await expect.element(page.getByRole('dialog').getByText('Oslo City')).not.toBeInTheDocument()
})

// The id o9 is not among the orders, so the table has to ask the host. The sentence shown joins
// the noun from the grouping settings with the status and title of the answer.
test('a record that the table never had is looked up, and told of', async () => {
  const resolveMissingRow = vi.fn(async () => ({ status: 'archived', title: 'Acme', href: '/archive/o9' }))
  await render(
    <Orders
      windowRowId="o9"
      grouping={{ rowNoun: 'order' }}
      {...{ resolveMissingRow }}
      onWindowRowIdChange={() => {}}
    />,
  )
  await expect.element(page.getByText('This order is archived: Acme')).toBeVisible()
  await expect.element(named('link', 'Open it')).toHaveAttribute('href', '/archive/o9')
})
