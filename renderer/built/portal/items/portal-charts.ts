import type { Db } from '@quendal/data'
import type { Stored } from '@quendal/data/stored-values'
import { portal_chart } from '@quendal/data/tables/custom.generated'
import { checkedDocument, type DoorCaller, DoorRefusal, refusingCall } from '../reads/door-refusal'
import { refusalWords } from '../reads/refusal-words'
import { isNumberItem } from './item-context'
import type { PortalItem } from './portal-item'

interface IndexedItem {
  readonly index: number
  readonly item: PortalItem
}

/** The items whose numbers the database works out, each with its place among all items. */
const chartItems = (items: readonly PortalItem[]): IndexedItem[] =>
  items.map((item, index) => ({ index, item })).filter(({ item }) => isNumberItem(item))

/** Why the database gave no number. */
interface ChartRefusal {
  readonly title: string
  readonly kind: string
  readonly refused: string
  readonly sqlstate?: string
}

/** The database's chart document, or why there is none. */
export type ChartAnswer = Stored | ChartRefusal

export const isChartRefusal = (answer: ChartAnswer): answer is ChartRefusal => typeof answer.refused === 'string'

function refusalOf({ title, kind }: PortalItem, failure: unknown): ChartRefusal {
  if (!(failure instanceof DoorRefusal)) return { title, kind, refused: 'This number could not be worked out.' }
  return { title, kind, refused: refusalWords(failure), ...(failure.code && { sqlstate: failure.code }) }
}

/** Each item's answer, by the item's index. A failure stays with its item. */
export async function readPortalCharts(
  db: Db,
  portalId: string,
  items: readonly PortalItem[],
  ask: DoorCaller = refusingCall,
): Promise<ReadonlyMap<number, ChartAnswer>> {
  const answers = chartItems(items).map(async ({ index, item }): Promise<[number, ChartAnswer]> => {
    try {
      const answer = await ask(db, portal_chart, { p_portal_id: portalId, p_block: { ...item } })
      return [index, checkedDocument(answer, 'portal_chart')]
    } catch (failure) {
      return [index, refusalOf(item, failure)]
    }
  })
  return new Map(await Promise.all(answers))
}
