import type { RowCardControls } from '@quendal/data-table/model/settings/look-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnsById } from '@quendal/data-table/rules/columns/read-column'
import { GroupCard } from '@quendal/data-table/table/groups/group-card'
import { GroupRow, type GroupRowProps } from '@quendal/data-table/table/groups/group-row'
import { TableLookLayer } from '@quendal/data-table/table/look/table-look'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordCard } from './record-card'
import { RowCard } from './row-card'
import { cardColumns } from './row-facts'

type Row = Readonly<Record<string, unknown>>

const COLUMNS: TableColumn<Row>[] = [
  { accessorKey: 'name' },
  ...['a', 'b', 'c', 'd', 'e', 'f'].map((accessorKey) => ({ accessorKey, header: accessorKey.toUpperCase() })),
  { accessorKey: 'empty' },
  { id: 'dash', cell: () => <span>{[null, ' — ']}</span> },
  { id: 'zero', header: 'Zero', cell: () => <b>{0}</b> },
  { accessorKey: 'phone', mobileHidden: true },
]
const ROW: Row = { name: 'Ann', a: 1, b: 2, c: 3, d: 4, e: 5, f: 6, empty: [], phone: 7 }

function Card(props: Partial<RowCardControls>) {
  const known = columnsById(COLUMNS)
  const controls: RowCardControls = {
    renderCell: (id) => {
      const column = known.get(id)
      return column && (column.cell?.(ROW, 0) ?? String(cellValue(ROW, column)))
    },
    ...props,
  }
  return <RowCard row={ROW} shown={cardColumns(COLUMNS)} controls={controls} />
}

const facts = () => [...document.querySelectorAll('[data-mac-record-label]')].map(({ textContent }) => textContent)

test('a card shows what the row knows, four facts first, and opens by a press that is for it', async () => {
  const [open, onSelectedChange] = [vi.fn(), vi.fn()]
  await render(<Card open={open} selectable onSelectedChange={onSelectedChange} />)
  expect(facts()).toEqual(['A', 'B', 'C', 'D'])
  await click(button('3 more details'))
  expect(facts()).toEqual(['A', 'B', 'C', 'D', 'E', 'F', 'Zero'])
  await click(named('checkbox', 'Select row'))
  expect([open.mock.calls.length, onSelectedChange.mock.calls]).toEqual([0, [[true]]])

  const name = page.getByText('Ann')
  document.getSelection()?.selectAllChildren(name.element())
  name.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  expect(open).not.toHaveBeenCalled()
  document.getSelection()?.removeAllRanges()
  await click(name)
  expect(open).toHaveBeenCalledOnce()
})

test('a press on the tick box is none on the card', async () => {
  const [onClick, onChange] = [vi.fn(), vi.fn()]
  const selection = { checked: false, label: 'Select Ann', onChange }
  await render(<RecordCard title="Ann" onClick={onClick} selection={selection} />)
  await click(named('checkbox', 'Select Ann'))
  expect([onChange.mock.calls, onClick.mock.calls]).toEqual([[[true]], []])
})

const GROUP = { groupKey: 'open', label: 'Open', summary: '5 rows', collapsed: false }

test('a group folds by a press on its head, but not by one on its box, its actions or at the end of a selection', async () => {
  const [onToggle, tick] = [vi.fn(), vi.fn()]
  const select = { state: 'indeterminate', label: 'Select Open', onToggle: tick } as const
  const row: GroupRowProps = {
    ...GROUP,
    onToggle,
    select,
    continued: true,
    showActionsCol: true,
    actions: <span>Actions</span>,
    cells: [{ id: 'a' }, { id: 'b', content: '12', aggregate: true }],
  }
  await render(
    <>
      <table>
        <tbody>
          <GroupRow {...row} />
        </tbody>
      </table>
      <GroupCard {...GROUP} groupKey="inner" label="Inner" depth={2} onToggle={onToggle} />
    </>,
  )
  await expect.element(page.getByText('5 rows, continued')).toBeVisible()
  await click(named('checkbox', 'Select Open'))
  await click(page.getByText('Actions'))
  const label = page.getByText('Open', { exact: true })
  document.getSelection()?.selectAllChildren(label.element())
  label.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  document.getSelection()?.removeAllRanges()
  expect([onToggle.mock.calls.length, tick.mock.calls.length]).toEqual([0, 1])
  await click(page.getByText('12', { exact: true }))
  await click(button('Hide Open'))
  await click(page.getByText('Inner', { exact: true }))
  expect(onToggle).toHaveBeenCalledTimes(3)
  const card = document.querySelector<HTMLElement>('[data-orvek-table-group-card]')
  expect(card?.style.paddingInlineStart).toBe('2.25rem')
})

test.for([
  ['the label takes the room of the empty cells', { cells: [{ id: 'a' }, { id: 'b', content: '1' }] }, [2, 1], [2, 1]],
  [
    'fillers and ticks have cells',
    { leadingCols: 2, spacers: { start: 8, end: 8 }, cells: [{ id: 'a' }] },
    [2, 3, 1],
    [2, 3, 1],
  ],
  [
    'phones show the label in the first cell that they draw',
    { labelMobileHidden: true, cells: [{ id: 'a', mobileHidden: true }, { id: 'b' }, { id: 'c' }] },
    [1, 1, 1, 1],
    [1, 1],
  ],
] as const)('%s', async ([, props, wide, narrow]) => {
  await render(
    <table>
      <tbody>
        <GroupRow {...GROUP} {...props} />
      </tbody>
    </table>,
  )
  const spans = () => {
    const cells = [...document.querySelectorAll<HTMLTableCellElement>('tr > td')]
    return cells.filter((cell) => getComputedStyle(cell).display !== 'none').map(({ colSpan }) => colSpan)
  }
  await page.viewport(1000, 700)
  expect(spans()).toEqual(wide)
  await page.viewport(500, 700)
  expect(spans()).toEqual(narrow)
  await page.viewport(1000, 700)
})

test('what a table opens lies in its layer, which wears its density and goes with it', async () => {
  const { rerender, unmount } = await render(<Layer density="condensed" />)
  const layer = () => page.getByText('Inside').element().closest('[data-slot="mac-look-layer"]') as HTMLElement | null
  await expect.poll(() => layer()?.dataset.orvekTableDensity).toBe('condensed')
  await rerender(<Layer density="spacious" />)
  await expect.poll(() => layer()?.dataset.orvekTableDensity).toBe('spacious')
  await unmount()
  expect(document.querySelector('[data-slot="mac-look-layer"]')).toBeNull()
})

function Layer({ density }: { density: 'condensed' | 'spacious' }) {
  return (
    <TableLookLayer density={density}>
      <Popover defaultOpen>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverContent>Inside</PopoverContent>
      </Popover>
    </TableLookLayer>
  )
}

test('a tone that throws spoils no card', async () => {
  const broken: TableColumn<Row> = {
    accessorKey: 'a',
    header: 'A',
    tone() {
      throw new Error('broken')
    },
  }
  await render(<RowCard row={ROW} shown={[{ accessorKey: 'name' }, broken]} controls={{ renderCell: (id) => id }} />)
  expect(facts()).toEqual(['A'])
})
