import { cn } from '@quendal/design-system/cn'
import { PencilGlyph } from '@quendal/icons/glyphs'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import { memo } from 'react'
import { CellField } from './cell-field'
import { isNumericText } from './grid'
import type { CsvCell, useCellEditing } from './use-cell-editing'

interface CsvRowProps {
  /** The row's place in the text, however the rows are sorted. */
  place: number
  /** The row's place among those that are shown. */
  number: number
  cells: readonly string[]
  width: number
  isFirst: boolean
  /** Given to the row in which a cell is edited. */
  editing: ReturnType<typeof useCellEditing> | undefined
  onEdit: ((cell: CsvCell) => void) | undefined
}

/** An amount or a date stays on its line: "-3.930,73" would read as "-3.930,7" there. */
const isInOneLine = (text: string) => /^(?=\D*\d)\S{1,20}$/.test(text)

const isSame = (one: CsvRowProps, other: CsvRowProps) =>
  !one.editing &&
  !other.editing &&
  one.place === other.place &&
  one.number === other.number &&
  one.width === other.width &&
  Boolean(one.onEdit) === Boolean(other.onEdit) &&
  one.cells.length === other.cells.length &&
  one.cells.every((cell, column) => cell === other.cells[column])

/** One row of the grid. Thousands may stand there, so each is drawn anew only when it says something else. */
export const CsvRow = memo(function CsvRow({ place, number, cells, width, isFirst, editing, onEdit }: CsvRowProps) {
  return (
    <tr className="border-border border-t">
      <th scope="row" className="px-2 py-1 text-end align-top font-normal text-muted-foreground tabular-nums">
        {number}
      </th>
      {Array.from({ length: width }, (_, column) => {
        const text = cells[column] ?? ''
        const isEdited = editing?.edited?.column === column
        return (
          <td
            // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place.
            key={column}
            className="group/cell px-2 py-1 align-top"
            onDoubleClick={isEdited ? undefined : () => onEdit?.({ row: place, column })}
          >
            {isEdited ? (
              <CellField
                value={editing.edited?.value ?? ''}
                onChange={editing.type}
                onCommit={editing.commit}
                onCancel={editing.cancel}
              />
            ) : (
              <span className="flex items-start gap-1">
                <span
                  dir="auto"
                  className={
                    isNumericText(text)
                      ? 'min-w-0 flex-1 font-mono text-primary-ink tabular-nums'
                      : cn('min-w-0 flex-1 whitespace-pre-wrap', !isInOneLine(text) && 'wrap-anywhere')
                  }
                >
                  {withNumbersInOrder(text)}
                </span>
                {onEdit && (
                  <button
                    type="button"
                    data-edit-cell=""
                    aria-label="Edit"
                    title="Edit"
                    tabIndex={isFirst && column === 0 ? 0 : -1}
                    className="focus-ring mt-0.5 shrink-0 cursor-pointer rounded-sm text-muted-foreground opacity-0 focus-visible:opacity-100 group-hover/cell:opacity-100 pointer-coarse:opacity-60"
                    onClick={() => onEdit({ row: place, column })}
                  >
                    <PencilGlyph className="size-3.5" />
                  </button>
                )}
              </span>
            )}
          </td>
        )
      })}
    </tr>
  )
}, isSame)
