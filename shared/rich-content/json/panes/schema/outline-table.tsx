/*
 * Draws the fields of a schema as an indented table, with the type of each and what it allows. The
 * rows arrive flat and in order, each with its depth and pointer, and rows under a closed one are
 * left out before drawing. Which rows are closed is kept by the caller, and the buttons here only
 * ask for a change by pointer. Since nesting is shown by order and indent alone, sorting is
 * switched off for each column.
 */
import { cn } from '@quendal/design-system/cn'
import { TreeDisclosureButton, treeIndentStyle } from '@quendal/design-system/disclosure'
import { type LiteColumn, LiteTable } from '@quendal/design-system/lite-table'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useMemo } from 'react'
import type { SchemaFieldRow } from '../../schema'
import { JSON_TOKEN_COLORS } from '../../viewer/colours'
import { cutText } from '../cut-text'
import { FLUSH_TABLE_CLASS } from '../pane-frames'
import { isVariantRow, openRows } from './schema-rows'

interface SchemaOutlineTableProps {
  rows: readonly SchemaFieldRow[]
  /** Whether the column of descriptions shows. */
  descriptions: boolean
  /** The pointers of closed rows. */
  closed: ReadonlySet<string>
  toggle(pointer: string): void
}

/** The fields of a schema, with what each of them allows. */
export function SchemaOutlineTable({ rows, descriptions, closed, toggle }: SchemaOutlineTableProps) {
  const [first] = rows
  // The row of a root that is a plain object is dropped, and its fields move one step left: depth
  // 1 is drawn at 0. A root with another type label keeps its row.
  const hidesRoot = first?.depth === 0 && first.typeLabel === 'object'
  const shown = useMemo(() => openRows(hidesRoot ? rows.slice(1) : rows, closed), [rows, hidesRoot, closed])
  const isUnified = useUnifiedBlocks()
  // Built on every render, since the cells read the closed rows and the toggle of that render.
  const columns: LiteColumn<SchemaFieldRow>[] = [
    {
      id: 'name',
      header: 'Name',
      accessorFn: ({ name }) => name || 'root',
      cell: (row) => (
        <span className="flex items-center gap-1" style={treeIndentStyle(row.depth - (hidesRoot ? 1 : 0))}>
          {row.hasChildren ? (
            <TreeDisclosureButton expanded={!closed.has(row.pointer)} onClick={() => toggle(row.pointer)} />
          ) : (
            <span className="w-4 shrink-0" />
          )}
          <FieldName row={row} />
        </span>
      ),
    },
    { id: 'type', header: 'Type', accessorFn: ({ typeLabel }) => typeLabel, cell: (row) => <FieldType row={row} /> },
    {
      id: 'required',
      header: 'Required',
      accessorFn: ({ required }) => (required ? 'yes' : 'no'),
      // For items and variants this is false, which React draws as an empty cell.
      cell: (row) => !isInner(row) && (row.required ? 'yes' : <span className="text-muted-foreground">no</span>),
    },
    { id: 'null', header: 'Null', accessorFn: ({ nullable }) => (nullable ? 'yes' : '') },
    {
      id: 'values',
      header: 'Values',
      // Only a missing constant gives way to the list, so one whose text is empty still counts.
      accessorFn: ({ constValue, enumValues }) => constValue ?? enumValues.join(' | '),
      cell: (row) => <SchemaValuesCell row={row} />,
    },
    {
      id: 'rules',
      header: 'Rules',
      accessorFn: ({ constraints }) => constraints.join(' · '),
      cell: ({ constraints }) => <span className="text-muted-foreground">{cutText(constraints.join(' · '))}</span>,
    },
    {
      id: 'description',
      header: 'Description',
      hidden: !descriptions,
      accessorFn: ({ description }) => description ?? '',
      cell: ({ description }) => <span className="text-muted-foreground">{cutText(description ?? '')}</span>,
    },
  ]
  return (
    <LiteTable
      data={shown}
      columns={columns.map((column) => ({ ...column, sortable: false }))}
      getRowId={({ pointer }) => pointer}
      density={isUnified ? undefined : 'condensed'}
      font="mono"
      cells="truncate"
      copyRows="hover"
      mobile="scroll"
      ariaLabel="Schema properties"
      emptyState="No properties"
      className={FLUSH_TABLE_CLASS}
    />
  )
}

/** The items of a list and the members of a union are no fields that could be left out. */
const isInner = (row: SchemaFieldRow) => row.name === '[]' || isVariantRow(row)

/**
 * An empty name shows as root and '[]' as items. Items and variants are muted, so that they don't
 * look like keys of the schema.
 */
function FieldName({ row }: { row: SchemaFieldRow }) {
  const { name } = row
  return (
    <span
      className={cn('truncate', isInner(row) && 'text-muted-foreground')}
      style={isInner(row) ? undefined : { color: JSON_TOKEN_COLORS.key }}
    >
      {name === '[]' ? 'items' : cutText(name) || 'root'}
    </span>
  )
}

/**
 * The name of a reference is added only when the label lacks it: 'object' with Address gives
 * 'object Address', while 'Address[]' stays as it is.
 */
const FieldType = ({ row: { typeLabel, refName } }: { row: SchemaFieldRow }) => (
  <>
    {cutText(typeLabel)}
    {refName && !typeLabel.includes(refName) && <span className="text-muted-foreground">{` ${cutText(refName)}`}</span>}
  </>
)

/**
 * A constant wins over a list of values; with neither, joining the empty list leaves the cell
 * empty.
 */
function SchemaValuesCell({ row: { constValue, enumValues, kindTag } }: { row: SchemaFieldRow }) {
  if (constValue === null) {
    return <span style={{ color: JSON_TOKEN_COLORS.string }}>{cutText(enumValues.join(' | '))}</span>
  }
  return (
    <span
      title={kindTag ? 'The kind this pins' : undefined}
      style={{ color: JSON_TOKEN_COLORS[kindTag ? 'key' : 'literal'] }}
    >
      {`= ${cutText(constValue)}`}
    </span>
  )
}
