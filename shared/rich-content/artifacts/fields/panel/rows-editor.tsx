/*
 * Draws a block's list of rows as an editable panel, with one more list inside each row when the
 * field has children. RowsEditor reads the rows from the model and hands them to RowsList, which
 * draws them compactly or as cards. Cards may call back for the parts below their fields, and
 * there ChildRows starts another RowsList with a longer place. No row is kept here: each edit goes
 * to the controls with a place and an index, and the changed model comes back as new rows. Where a
 * button changes the list, the focus is told first which row and control to go to.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ArrowDownGlyph, ArrowUpGlyph, PlusGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { type ReactNode, useRef } from 'react'
import {
  type ControlChildren,
  type ControlColumn,
  type ControlRow,
  type ControlRowsField,
  rowsAt,
} from '../../editors/definition'
import type { ControlPlace } from '../control-places'
import type { BlockControlsModel } from '../use-block-controls'
import { ColumnCell } from './column-cell'
import { type MoveTarget, MoveToMenu } from './move-to-menu'
import { NearbyRows, ROWS_OF_GROUP } from './nearby-rows'
import { useRowFocus } from './row-focus'
import { useRowKeys } from './row-keys'

/**
 * The other lists that a row can go to, and how it gets there. The index is the row's position in
 * the list being drawn, so whoever supplies this must already know which list that is.
 */
interface MoveTargets {
  readonly targets: readonly MoveTarget[]
  move(index: number, target: MoveTarget): void
}

/**
 * Serves both the block's own list and the children of a row. The place tells them apart: one key
 * for the first, and parent key, parent index and child key for the second.
 */
interface RowsListProps {
  controls: BlockControlsModel
  list: ControlRowsField | ControlChildren
  /** Where the rows stand in the model. */
  place: ControlPlace
  rows: readonly ControlRow[]
  addLabel: string
  /**
   * Gets the rows present when the row is added, which may be more recent than those drawn here.
   */
  newRow(rows: readonly ControlRow[]): ControlRow
  showsHeading: boolean
  /** Rows can't come, go or move. */
  fixed?: boolean
  /** Each row is a card, with these parts below its fields. */
  below?: (row: ControlRow, index: number) => ReactNode
  moves?: MoveTargets
}

/**
 * Read both by RowsList, to choose its layout, and by RowsEditor, to decide whether to pass parts
 * for below a card. The two must agree, or a list would be laid out one way and filled the other.
 */
const MAX_COMPACT_COLUMNS = 2
/** A control of these takes no more room than it needs. */
const NARROW_KINDS = ['toggle', 'color']
/** About as tall as most are, with the gap below. */
const [COMPACT_ROW_PX, CARD_PX] = [34, 130]

/**
 * The position in the list addresses the model, while the key from useRowKeys only tells React
 * which row is which. Mixing them up would write to the wrong row as soon as one has moved.
 */
function RowsList(props: RowsListProps) {
  const { controls, list, place, rows, addLabel, newRow, showsHeading, fixed = false, below, moves } = props
  const { key, label, columns, minRows = 0, maxRows = Number.POSITIVE_INFINITY } = list
  const rowList = useRef<HTMLDivElement>(null)
  const focus = useRowFocus(rowList, rows)
  const keys = useRowKeys(rows)
  // With a minimum of 2, a list of 2 rows can't give one up. The same flag turns off the menu for
  // moving a row elsewhere, since that too would shorten this list.
  const canRemove = rows.length > minRows
  const isCompact = columns.length <= MAX_COMPACT_COLUMNS && !below
  // A single column under a visible heading needs no head of its own, as the heading already names
  // it. An empty list has nothing for the head to stand above.
  const hasHead = isCompact && rows.length > 0 && !(showsHeading && columns.length === 1)

  // The focus follows the row to its new index and stays on the same button, so that pressing it
  // again moves the same row further. Moving row 2 up asks for the 'up' button of row 1. This
  // comes before the change because the next draw already has the new order.
  const shift = (index: number, by: 1 | -1) => {
    focus.focusNext(index + by, by === 1 ? 'down' : 'up')
    controls.shiftRow(place, index, by)
  }
  // The cell's place is the list's place with row and column added: ['days', 1, 'tasks'] becomes
  // ['days', 1, 'tasks', 0, 'title'] for the first child's title.
  const cellOf = (column: ControlColumn, row: ControlRow, index: number) => (
    <ColumnCell
      column={column}
      value={ownValue(row, column.key)}
      onCommit={(value) => controls.setAt([...place, index, column.key], value)}
    />
  )
  // Buttons that are off still take the keyboard. Else it would move on to another button, and the next press would hit
  // that one.
  const buttonsOf = (index: number) =>
    !fixed && (
      <div data-row-buttons="" className={cn('flex', !isCompact && 'shrink-0 flex-col')}>
        <Button
          variant="quiet"
          icon={<ArrowUpGlyph />}
          aria-label="Move up"
          title="Move up"
          data-row-button="up"
          aria-disabled={index === 0}
          onClick={() => shift(index, -1)}
        />
        <Button
          variant="quiet"
          icon={<ArrowDownGlyph />}
          aria-label="Move down"
          title="Move down"
          data-row-button="down"
          aria-disabled={index === rows.length - 1}
          onClick={() => shift(index, 1)}
        />
        {moves && moves.targets.length > 0 && (
          <MoveToMenu
            targets={moves.targets}
            disabled={!canRemove}
            onMove={(target) => moves.move(index, target)}
            onMoved={() => focus.focusNow(index, 'remove')}
          />
        )}
        <Button
          variant="quiet"
          icon={<Trash2Glyph />}
          aria-label="Remove row"
          title="Remove row"
          data-row-button="remove"
          aria-disabled={!canRemove}
          onClick={() => {
            // The index stays the same on purpose: once row 1 is gone, the row that was 2 stands
            // there, and its remove button is the one wanted.
            focus.focusNext(index, 'remove')
            controls.removeRow(place, index)
          }}
        />
      </div>
    )

  // One grid track for each column. A text and a toggle give 'minmax(0, 1fr) auto', and the style
  // below adds a last 'auto' for the buttons. The minimum of 0 lets a wide field shrink instead of
  // pushing the buttons out of the panel.
  const widths = columns.map(({ kind }) => (NARROW_KINDS.includes(kind) ? 'auto' : 'minmax(0, 1fr)'))
  // Holds the index of the first row of each group. If a group had 10 rows, a list of 23 would
  // give 0, 10 and 20, and an empty list gives no group at all.
  const groups = Array.from({ length: Math.ceil(rows.length / ROWS_OF_GROUP) }, (_, group) => group * ROWS_OF_GROUP)
  return (
    <div data-control-rows={key} className="flex min-w-0 flex-col gap-2">
      {showsHeading && <h4 className="font-medium text-callout">{label}</h4>}
      <div
        className={isCompact ? 'grid items-center gap-x-1.5 gap-y-1.5' : 'contents'}
        style={isCompact ? { gridTemplateColumns: [...widths, 'auto'].join(' ') } : undefined}
      >
        {hasHead && (
          <div
            data-control-rows-head=""
            aria-hidden="true"
            className="col-span-full grid grid-cols-subgrid text-footnote text-label-secondary"
          >
            {columns.map((column) => (
              <span key={column.key} className="truncate">
                {column.label}
              </span>
            ))}
          </div>
        )}
        <div ref={rowList} className={isCompact ? 'contents' : 'flex flex-col gap-2 empty:hidden'}>
          {groups.map((first) => {
            // The last group may be shorter, and its estimated height shrinks with it: two cards
            // count as 260 pixels.
            const group = rows.slice(first, first + ROWS_OF_GROUP)
            // When no row is wanted, -1 lies below the first index of every group, so none of them
            // is marked.
            const { wantedIndex = -1 } = focus
            return (
              <NearbyRows
                key={first}
                isOnly={groups.length === 1}
                isFirst={first === 0}
                isWanted={wantedIndex >= first && wantedIndex < first + ROWS_OF_GROUP}
                height={group.length * (isCompact ? COMPACT_ROW_PX : CARD_PX)}
                className={isCompact ? 'col-span-full grid grid-cols-subgrid gap-y-1.5' : 'flex flex-col gap-2'}
              >
                {() =>
                  group.map((row, position) => {
                    // The position within the group is turned back into one in the whole list,
                    // which keys, places and focus all use. React matches keys only among
                    // siblings, so a row that crosses into another group is mounted anew there.
                    const index = first + position
                    return (
                      <div
                        key={keys[index]}
                        data-control-row={index}
                        className={
                          isCompact ? 'col-span-full grid grid-cols-subgrid items-center' : 'flex min-w-0 gap-1'
                        }
                      >
                        {isCompact ? (
                          columns.map((column) => (
                            <div key={column.key} className="flex min-w-0">
                              {cellOf(column, row, index)}
                            </div>
                          ))
                        ) : (
                          <RowCard columns={columns} cellOf={(column) => cellOf(column, row, index)}>
                            {below?.(row, index)}
                          </RowCard>
                        )}
                        {buttonsOf(index)}
                      </div>
                    )
                  })
                }
              </NearbyRows>
            )
          })}
        </div>
      </div>
      {!fixed && rows.length < maxRows && (
        <Button
          variant="quiet"
          icon={<PlusGlyph />}
          data-control-add-row=""
          className="self-start"
          onClick={() => {
            // The present length is the index just past the last row: in a list of 3 the focus
            // waits for row 3 and goes to its fields instead of a button.
            focus.focusNext(rows.length, 'fields')
            controls.addRow(place, newRow)
          }}
        >
          {addLabel}
        </Button>
      )}
    </div>
  )
}

/**
 * The card knows nothing of its row: cellOf comes with row and index already bound, and the
 * children are whatever belongs below the fields.
 */
interface RowCardProps {
  columns: readonly ControlColumn[]
  cellOf(column: ControlColumn): ReactNode
  children: ReactNode
}

const RowCard = ({ columns, cellOf, children }: RowCardProps) => (
  <div className="flex min-w-0 flex-1 flex-col justify-center gap-2 rounded-lg border border-border p-2">
    {linesOf(columns).map((line) => (
      <div key={line[0]?.key} data-control-line={line[0]?.line ?? ''} className="flex flex-wrap gap-2">
        {line.map((column) => (
          <div
            key={column.key}
            className={cn('flex flex-col gap-0.5', !NARROW_KINDS.includes(column.kind) && 'min-w-0 flex-[1_1_6rem]')}
          >
            <span aria-hidden="true" className="truncate text-footnote text-label-secondary">
              {column.label}
            </span>
            {cellOf(column)}
          </div>
        ))}
      </div>
    ))}
    {children}
  </div>
)

/** Columns next to each other with one name of a line share it. */
function linesOf(columns: readonly ControlColumn[]): ControlColumn[][] {
  // Only the line before is compared, so columns with the lines a, a, b, a make three lines, the
  // last a standing alone. Neighbours without a line name compare as equal too and share one. The
  // order of the columns is never changed.
  const lines: ControlColumn[][] = []
  for (const column of columns) {
    const last = lines.at(-1)
    if (last?.[0] && last[0].line === column.line) last.push(column)
    else lines.push([column])
  }
  return lines
}

/**
 * The index is that of the parent row within parents. The whole list of parents is needed because
 * the others are possible targets for a child.
 */
interface ChildRowsProps {
  controls: BlockControlsModel
  field: ControlRowsField
  childList: ControlChildren
  parents: readonly ControlRow[]
  index: number
}

/**
 * RowsList gets no parts for below here, so nesting ends at this level, and a child list with one
 * or two columns is drawn compactly.
 */
function ChildRows({ controls, field, childList, parents, index }: ChildRowsProps) {
  const { key, maxRows = Number.POSITIVE_INFINITY, parentLabel, accepts = () => true } = childList
  const parent = parents[index] ?? {}
  // The parent itself and those that don't accept it as a source of children are left out, yet
  // each target keeps its index among all parents: of three, the middle one offers 0 and 2. A
  // parent at its maximum stays in the list, marked as full. Without parentLabel there are no
  // targets, and the menu isn't drawn.
  const targets = parentLabel
    ? parents.flatMap((other, at) =>
        at === index || !accepts(other)
          ? []
          : [{ key: at, label: parentLabel(other, at), full: rowsAt(other, key).length >= maxRows }],
      )
    : []
  return (
    <div data-control-children={key} className="border-border border-s-2 ps-2">
      <RowsList
        controls={controls}
        list={childList}
        place={[field.key, index, key]}
        rows={rowsAt(parent, key)}
        addLabel={childList.addLabel ?? 'Add'}
        newRow={(rows) => childList.newRow(rows, parent)}
        showsHeading
        moves={{
          targets,
          // The target's key is the parent index set above, so Number gives back what moveToParent
          // expects.
          move: (child, target) => controls.moveToParent([field.key, index, key], child, Number(target.key)),
        }}
      />
    </div>
  )
}

interface RowsEditorProps {
  controls: BlockControlsModel
  field: ControlRowsField
  showsHeading: boolean
  moves: MoveTargets
}

/** A list of a block: each row can be changed, moved and removed, and others added. */
export function RowsEditor({ controls, field, showsHeading, moves }: RowsEditorProps) {
  // Read from the model at each draw, so a change by somebody else shows up without any copy to
  // bring up to date.
  const rows = rowsAt(controls.model, field.key)
  const { children: childList, rowStatus, columns } = field
  const drawsCards = childList !== undefined || columns.length > MAX_COMPACT_COLUMNS
  // The child entry is set even if the field's own newRow leaves it out or doesn't exist, so that
  // a new parent has a list to add children to.
  function newRow(present: readonly ControlRow[]): ControlRow {
    const row = field.newRow?.(present) ?? {}
    return childList ? { ...row, [childList.key]: rowsAt(row, childList.key) } : row
  }
  // Merely passing this function makes RowsList draw cards, which is why it is held back below
  // when the rows are to be compact.
  const below = (row: ControlRow, index: number) => {
    const status = rowStatus?.(row)
    return (
      <>
        {childList && <ChildRows {...{ controls, field, childList, index }} parents={rows} />}
        {status && (
          <p data-control-row-status={index} className="text-footnote text-warning-ink">
            {status}
          </p>
        )}
      </>
    )
  }
  return (
    <RowsList
      controls={controls}
      list={field}
      place={[field.key]}
      rows={rows}
      addLabel={field.addLabel ?? 'Add row'}
      newRow={newRow}
      showsHeading={showsHeading}
      fixed={field.fixed}
      below={drawsCards ? below : undefined}
      moves={moves}
    />
  )
}
