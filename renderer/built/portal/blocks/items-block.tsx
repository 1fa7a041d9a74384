import { KpiGrid } from '@quendal/design-system/kpi'
import type { ChartAnswer } from '../items/portal-charts'
import type { PortalItem } from '../items/portal-item'
import type { KindRow } from '../items/rows-as-kinds'
import type { PortalTableRead } from '../reads/portal-table'
import { NumberItem } from './number-item'
import type { ItemParts } from './parts'
import type { PlacedItem } from './placed-item'
import { SectionItem } from './section-item'

/** Two beside each other on the narrowest window, but not at the largest text. */
const AT_MOST_THREE_COLUMNS = 'grid-cols-[repeat(auto-fill,minmax(max(min(8rem,100%),33%-0.4rem),1fr))]'

interface PortalItemsBlockProps {
  slug: string
  blocks: readonly PortalItem[]
  /** The tables that could be read. */
  data: readonly PortalTableRead[]
  /** By table id. */
  kindRows: ReadonlyMap<string, readonly KindRow[]>
  /** What the database has worked out, by the item's place among all. */
  charts: ReadonlyMap<number, ChartAnswer>
  /** The tables that could not be read, or not as their kind. */
  failed: readonly string[]
  /** The tables whose items are left out. */
  hidden: readonly string[]
  parts: ItemParts
}

/** What the organization has placed on its portal: the numbers first, then the rest in its order. */
export function PortalItemsBlock({
  slug,
  blocks,
  data,
  kindRows,
  charts,
  failed,
  hidden,
  parts,
}: PortalItemsBlockProps) {
  const items = blocks
    .map((item, index) => ({ key: index, item, answer: charts.get(index) }))
    .filter(({ item: { table_id } }) => table_id === null || !hidden.includes(table_id))
    .map((placed): PlacedItem & { key: number } => {
      const tableId = placed.item.table_id ?? ''
      return {
        ...placed,
        slug,
        parts,
        read: data.find(({ table }) => table.table_id === tableId),
        kindRows: kindRows.get(tableId),
        hasFailed: failed.includes(tableId),
      }
    })
  const numbers = items.filter(({ item }) => item.kind === 'kpi')
  return (
    <>
      {numbers.length > 0 && (
        <div data-portal-kpis="">
          <KpiGrid className={AT_MOST_THREE_COLUMNS}>
            {numbers.map(({ key, ...placed }) => (
              <NumberItem key={key} {...placed} />
            ))}
          </KpiGrid>
        </div>
      )}
      {items.map(({ key, ...placed }) => placed.item.kind !== 'kpi' && <SectionItem key={key} {...placed} />)}
    </>
  )
}
