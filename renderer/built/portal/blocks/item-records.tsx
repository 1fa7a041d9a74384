/*
 * Draws the rows of one table in the form that the item asks for. ItemRecords settles the fields
 * first and answers an empty table with one line, whatever the form. A table takes its cells from
 * RecordsTable, while cards and lists share the words that rowWords makes of each row.
 */
import type { PortalItem } from '../items/portal-item'
import { portalRecordPath } from '../portal-paths'
import type { PortalRow } from '../reads/portal-doors'
import type { PortalTableRead } from '../reads/portal-table'
import type { ShownField } from '../record-words/shown-field'
import { BlockBox, EmptyLine } from './block-frame'
import type { ItemParts } from './parts'
import { RowCards, RowList } from './row-lists'
import { cellTextOf, emptyTableLine, rowWords } from './row-words'

interface ItemRecordsProps {
  slug: string
  block: PortalItem
  d: PortalTableRead
  parts: ItemParts
}

/** The fields that the item has chosen, in its own order; without a choice, all that the portal shows. */
function itemFields({ fields: chosen }: PortalItem, { fields }: PortalTableRead): readonly ShownField[] {
  // A chosen key that the portal does not show is skipped. With fields a, b, c and the choice b,
  // x, a, the result is b, a; if none of the chosen keys is known, all fields are used.
  const known = chosen.flatMap((key) => fields.find((field) => field.key === key) ?? [])
  return known.length > 0 ? known : fields
}

/** A table's rows as a table, as cards or as a list. */
export function ItemRecords({ slug, block, d, parts }: ItemRecordsProps) {
  const fields = itemFields(block, d)
  if (d.records.length === 0) {
    return (
      <BlockBox>
        <EmptyLine>{emptyTableLine(d)}</EmptyLine>
      </BlockBox>
    )
  }
  if (block.kind === 'table') return <RecordsTable {...{ slug, d, fields, parts }} />

  const rows = d.records.map((row) => rowWords(d, row, { fields, isNamedByFile: true }))
  if (block.kind === 'cards') return <RowCards {...{ slug, rows, parts }} />
  return (
    <BlockBox>
      <RowList {...{ slug, rows, parts }} />
    </BlockBox>
  )
}

interface RecordsTableProps extends Pick<ItemRecordsProps, 'slug' | 'd' | 'parts'> {
  fields: readonly ShownField[]
}

function RecordsTable({ slug, d, fields, parts: { itemTable: ItemTable, link } }: RecordsTableProps) {
  const cellsOf = (row: PortalRow) => {
    const textOf = cellTextOf(d, row)
    // Cells follow the order of the fields, which are also the columns, because ItemTable pairs
    // the two by place alone.
    return fields.map((field) => {
      // A file on this row and field takes the place of the value's text. Only the first one found
      // is named, and one without a name reads "File".
      const file = d.files.find(({ record_id, field_key }) => record_id === row.id && field_key === field.key)
      return file ? file.name || 'File' : textOf(field)
    })
  }
  return (
    <ItemTable
      link={link}
      label={d.table.name}
      columns={fields}
      rows={d.records.map((row) => ({ id: row.id, href: portalRecordPath(slug, row.id), cells: cellsOf(row) }))}
    />
  )
}
