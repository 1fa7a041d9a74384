import type { CellEditType, TableColumn } from '@quendal/data-table/rules/columns/column'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import type { AppletColumn, LabelledLink } from '../../contract'
import { comparedAs, type InputKind, inputKindOf, isLinkColumn, isShownAsTime } from './column-types'
import { type LinkedRows, linkTargetsOf, type Namesakes } from './linked-rows'
import { itemsOf, labelledLinksOf, type RowValues, UNTITLED, valueText } from './value-text'

export interface RowsColumn<Row = RowValues> {
  /** The key of the source's column. */
  readonly field: string
  readonly label?: string
  /** Draws the cell in place of the value's text. */
  cell?(row: Row): ReactNode
  readonly sortable?: boolean
  /** False offers none. */
  readonly filter?: false
  /** False: its cells are only read, also in a table whose cells can be changed. */
  readonly editable?: false
  /** Over all rows, and in the head of each group. */
  readonly total?: 'sum' | 'avg' | 'max' | 'count'
}

const EDITED_AS: Readonly<Partial<Record<InputKind, CellEditType>>> = {
  text: 'string',
  long_text: 'string',
  number: 'number',
  boolean: 'boolean',
  date: 'date',
  datetime: 'date',
  choice: 'select',
}

/** Former choices still name the values of their rows, but are offered to no others. */
function choicesOf({ key, choices = [], formerChoices = [] }: AppletColumn) {
  if (formerChoices.length === 0) return { editOptions: choices }
  return {
    editOptions: [...choices, ...formerChoices],
    editOptionsFor(row: RowValues) {
      const held = formerChoices.filter(({ value }) => value === ownValue(row, key))
      return held.length > 0 ? [...choices, ...held] : choices
    },
  }
}

/** How the column's cells are changed in place; nothing where the row has to be opened for it. */
function editingOf(column: AppletColumn, linked: LinkedRows) {
  const names = [...linkTargetsOf(column, linked).byName.keys()]
  if (names.length > 0) {
    return { editable: 'select' as const, editOptions: names.map((name) => ({ value: name, label: name })) }
  }
  const kind = inputKindOf(column)
  const editable = column.readOnly ? undefined : EDITED_AS[kind]
  if (!editable) return undefined
  return {
    editable,
    ...(column.choices && choicesOf(column)),
    ...(kind === 'datetime' && { format: { id: kind } }),
  }
}

interface ColumnOffers {
  /** Cells can be changed. */
  readonly isEditable?: boolean
  readonly linked?: LinkedRows
  /** By the keys of the columns. */
  readonly namesakes?: ReadonlyMap<string, Namesakes>
  /** The rows at hand don't name all that links lead to. */
  readonly isLong?: boolean
}

interface ColumnInput<Row> {
  readonly spec: RowsColumn<Row>
  readonly column: AppletColumn | undefined
  /** Some row has several values there. */
  readonly isMany: boolean
  readonly offers: ColumnOffers
}

function tableColumnOf<Row extends RowValues>({ spec, column, isMany, offers }: ColumnInput<Row>): TableColumn<Row> {
  const { field, label, cell, sortable = true, filter, editable, total } = spec
  const { isEditable, linked = {}, namesakes, isLong } = offers
  const valueIn = (row: Row) => ownValue(row, field)
  const isLink = column !== undefined && isLinkColumn(column)
  const told = namesakes?.get(field)
  const linkText = ({ id, label }: LabelledLink) => told?.get(id) ?? (label || UNTITLED)
  // While a link is being saved, its cell holds the name that somebody chose.
  const textIn = (row: Row) =>
    told?.size && typeof valueIn(row) !== 'string'
      ? labelledLinksOf(valueIn(row)).map(linkText).join(', ')
      : valueText(valueIn(row), column)
  const type = isMany || !column ? undefined : comparedAs(column)
  const isChosen = isMany || column?.choices !== undefined
  const editing = isEditable && editable !== false && column ? editingOf(column, linked) : undefined
  const targets = isLong ? linkTargetsOf(column, linked).all : []
  const choices = column?.choices ?? targets.map((link) => ({ label: link.label ?? '' }))
  const title = label ?? column?.label ?? field
  return {
    id: field,
    header: title,
    label: title,
    // An editor needs the stored value, where people sort and filter by what they read. Links are edited by name.
    ...(editing && !isLink
      ? { ...editing, accessorKey: field, ...(!type && { sortValue: textIn, filterValue: textIn }) }
      : { ...editing, accessorFn: type ? valueIn : textIn }),
    // People read it in words, and these would be sorted by the names of months.
    ...(!type && !isMany && isShownAsTime(column) && { sortValue: valueIn }),
    // Totals and groups show it too.
    ...(type && column?.format && { format: column.format }),
    ...(total && { kpi: { op: total } }),
    cell: cell ?? textIn,
    sortable,
    // A row with several values is found by each of them.
    ...(isMany && { filterValue: (row: Row) => itemsOf(valueIn(row)).map((item) => valueText(item, column)) }),
    ...(type === 'number' && { align: 'right' as const }),
    filter: filter === false ? filter : isChosen ? 'select' : (type ?? 'text'),
    ...((column?.choices || targets.length > 0) && {
      filterOptions: [...new Set(choices.map((choice) => choice.label))].map((name) => ({ value: name, label: name })),
    }),
  }
}

/** All that a column is made of, so that another one is only made where something differs. */
const partsOf = <Row extends RowValues>({ spec, column, isMany, offers }: ColumnInput<Row>): readonly unknown[] => [
  ...(['field', 'label', 'cell', 'sortable', 'filter', 'editable', 'total'] as const).map((name) => spec[name]),
  column,
  isMany,
  offers.isEditable,
  offers.isLong,
  linkTargetsOf(column, offers.linked ?? {}),
  offers.namesakes?.get(spec.field),
]

const areSame = (one: readonly unknown[], other: readonly unknown[] = []) =>
  one.length === other.length && one.every((part, at) => Object.is(part, other[at]))

/**
 * Makes the data table's columns of those that an applet asks for. An applet names them anew whenever it is drawn, as for
 * each changed value. For the same ones the answer is the same, or the table would draw all of its rows.
 */
export function tableColumnMaker<Row extends RowValues>() {
  let made: readonly { readonly parts: readonly unknown[]; readonly made: TableColumn<Row> }[] = []
  let latest: readonly TableColumn<Row>[] = []
  return (
    specs: readonly (string | RowsColumn<Row>)[],
    columns: readonly AppletColumn[],
    rows: readonly Row[],
    offers: ColumnOffers = {},
  ): readonly TableColumn<Row>[] => {
    made = specs.map((named, at) => {
      const spec = typeof named === 'string' ? { field: named } : named
      const column = columns.find(({ key }) => key === spec.field)
      const isLink = column !== undefined && isLinkColumn(column)
      const isMany = isLink || rows.some((row) => Array.isArray(ownValue(row, spec.field)))
      const input = { spec, column, isMany, offers }
      const parts = partsOf(input)
      const before = made[at]
      return before && areSame(parts, before.parts) ? before : { parts, made: tableColumnOf(input) }
    })
    const now = made.map((one) => one.made)
    if (!areSame(now, latest)) latest = now
    return latest
  }
}
