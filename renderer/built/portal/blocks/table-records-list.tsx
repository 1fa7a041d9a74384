/*
 * Shows one table read as a section: a heading with the number of rows, and below it the rows or a
 * sentence that there are none. `rowWords` turns the records into words before `RowList` draws
 * them.
 */
import { cleanTableName } from '../../site-model/table-names'
import type { PortalMembership } from '../reads/membership'
import type { PortalTableRead } from '../reads/portal-table'
import { isRelation } from '../record-words/shown-field'
import { BlockBox, CountedHeading, EmptyLine } from './block-frame'
import type { ListParts } from './parts'
import { RowList } from './row-lists'
import { emptyTableLine, rowWords } from './row-words'

interface TableRecordsListProps {
  membership: Pick<PortalMembership, 'slug'>
  data: PortalTableRead
  parts: ListParts
}

/** The client's rows of one table, on a portal that has no items of its own. */
export function TableRecordsList({ membership: { slug }, data, parts }: TableRecordsListProps) {
  const { table, records } = data
  // Relations are dropped before `rowWords` runs, so they can give neither a title nor a chip. The
  // other fields keep their order.
  const fields = data.fields.filter((field) => !isRelation(field))
  return (
    <section className="flex min-w-0 flex-col gap-2">
      <CountedHeading title={cleanTableName(table.name)} count={records.length} />
      <BlockBox>
        {records.length === 0 ? (
          <EmptyLine>{emptyTableLine(data)}</EmptyLine>
        ) : (
          <RowList slug={slug} rows={records.map((row) => rowWords(data, row, { fields }))} parts={parts} />
        )}
      </BlockBox>
    </section>
  )
}
