/*
 * Draws one placed item of a portal page, or a note that says why it cannot be drawn.
 * `SectionItem` settles what needs no table first, then a missing read, and only then sets up the
 * boundary, the heading and the body. `ItemBody` can therefore rely on a read and a settled title.
 * It tries a problem, a lack of rows, a chart and rows as their kind, in this order, and leaves
 * what remains to `ItemRecords`.
 */
import type { ReactNode } from 'react'
import { cleanTableName } from '../../site-model/table-names'
import { chartFromRows } from '../items/chart-from-rows'
import { CHART_KINDS } from '../items/item-context'
import { portalRecordPath } from '../portal-paths'
import type { PortalTableRead } from '../reads/portal-table'
import { PART_FAILED_SENTENCE } from '../record-words/portal-heading'
import { BlockBox, CountedHeading, EmptyLine, ProblemNote } from './block-frame'
import { ItemRecords } from './item-records'
import { contextOf, NOT_SHOWN, type PlacedItem, problemOf } from './placed-item'
import { emptyTableLine } from './row-words'

const NO_BLOCK = 'This item holds no block.'
const DRAW_ITEM = 'Render this portal item'

/** An item that has a place of its own: a chart, rows of a table, or other content. */
export function SectionItem(placed: PlacedItem) {
  const { item, read, parts, hasFailed } = placed
  const { kind, table_id, title: givenTitle } = item
  const { boundary: Boundary, placedBlock: PlacedBlock, errorMenu: ErrorMenu } = parts
  // Has to come before the check for `read`: a block carries its content itself, and without a
  // read it would end as a note about a table.
  if (kind === 'block') {
    if (!item.block) {
      return (
        <ProblemNote>
          {NO_BLOCK}
          <ErrorMenu error="This portal item holds no block." operation={DRAW_ITEM} />
        </ProblemNote>
      )
    }
    return (
      <section data-portal-block="block">
        <PlacedBlock block={item.block} />
      </section>
    )
  }
  // `hasFailed` tells a table that could not be loaded from one that was not supplied. Only the
  // first note carries the table's id in `data-portal-section-failed`.
  if (!read) {
    return hasFailed ? (
      <ProblemNote data-portal-section-failed={table_id}>
        {PART_FAILED_SENTENCE}
        <ErrorMenu error={PART_FAILED_SENTENCE} operation={DRAW_ITEM} />
      </ProblemNote>
    ) : (
      <ProblemNote>
        {NOT_SHOWN}
        <ErrorMenu
          error="The portal item's table is not included in the data supplied to this portal."
          operation={DRAW_ITEM}
        />
      </ProblemNote>
    )
  }
  // `||` and not `??`, since `readPortalItem` turns a missing or blank title into an empty string,
  // which must give way to the table's name too.
  const title = givenTitle || cleanTableName(read.table.name)
  // A chart gets no counted heading, as it takes its title inside the `block` that `ItemBody`
  // hands it.
  return (
    <Boundary boundary={`PortalItem:${kind}`} relation={read.table.table_id} what={`${title} section`}>
      <section data-portal-block={kind} className="flex min-w-0 flex-col gap-2">
        {!CHART_KINDS.includes(kind) && <CountedHeading title={title} count={read.records.length} />}
        <ItemBody {...placed} read={read} title={title} />
      </section>
    </Boundary>
  )
}

function ItemBody(placed: PlacedItem & { read: PortalTableRead; title: string }): ReactNode {
  const { item, read, title, slug, kindRows, answer, hasFailed, parts } = placed
  const { chart: Chart, kindItem: KindItem, errorMenu: ErrorMenu, link } = parts
  const { table, fields, records } = read
  const problem = problemOf(placed)
  if (problem) {
    return (
      <ProblemNote>
        {problem}
        <ErrorMenu error={problem} operation={DRAW_ITEM} />
      </ProblemNote>
    )
  }
  const isChart = CHART_KINDS.includes(item.kind)
  // Counts the rows that were read, not those that pass the item's filter, so a chart whose filter
  // drops them all still goes on to the chart below. Lists are not stopped here but reach
  // `ItemRecords` even without rows.
  if ((isChart || item.kind === 'kind') && records.length === 0) {
    return (
      <BlockBox>
        <EmptyLine>{emptyTableLine(read)}</EmptyLine>
      </BlockBox>
    )
  }
  // The chart is worked out from the rows at hand only where no `answer` is given. `title` stands
  // after the spread so that the settled title replaces the one in either source.
  if (isChart) {
    const isDonut = item.kind === 'donut'
    return (
      <div className={isDonut ? 'min-h-[180px]' : 'min-h-[210px]'}>
        <Chart
          block={{ ...(answer ?? chartFromRows(item, contextOf(read))), title }}
          subject={table.table_id}
          tableName={cleanTableName(table.name)}
          fields={fields}
          centerValue={isDonut}
        />
      </div>
    )
  }
  // Rows that are there are drawn even when `hasFailed` is set. Missing rows without a failure are
  // drawn as an empty list.
  if (item.kind === 'kind') {
    return hasFailed && !kindRows ? (
      <ProblemNote>{PART_FAILED_SENTENCE}</ProblemNote>
    ) : (
      <KindItem
        rows={kindRows ?? []}
        recordPrefix={portalRecordPath(slug, '')}
        zone={fields[0]?.zone ?? null}
        link={link}
      />
    )
  }
  return <ItemRecords slug={slug} block={item} d={read} parts={parts} />
}
