import { caselessCollator } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { type Placement, placementPath, type Section } from './sections'

const MEMBER_AUDIENCES = ['members', 'people']

/** The kinds of items that can be a daily close, the likeliest first. */
const DAILY_CLOSE_KIND_RANK: Readonly<Record<string, number>> = {
  space: 0,
  capture_sheet: 1,
  form: 2,
  table_view: 3,
}

const DAILY_CLOSE_WORD = /\b(?:daily|close|closing|shift|end[\s-]of[\s-]day)\b/i

const DAILY_CLOSE_TITLE =
  /^\s*(?:daily\s+clos(?:e|ing)|end(?:\s+|-)of(?:\s+|-)day(?:\s+close)?|closing|close\s+of\s+(?:the\s+)?day|day(?:['’]s|s)\s+close)\s*$/i

/** One of the words alone is too little: "Daily specials" closes nothing. */
function isDailyClose(title: string): boolean {
  if (DAILY_CLOSE_TITLE.test(title)) return true
  const words = title.toLowerCase().match(new RegExp(DAILY_CLOSE_WORD, 'gi'))
  return new Set(words).size > 1
}

/** Where a company's people write down the end of their working day. */
export function findDailyClose(sections: readonly Section[]): { placementId: string; path: string } | null {
  const rank = ({ item_kind }: Placement) => ownValue(DAILY_CLOSE_KIND_RANK, item_kind)
  const [first] = sections
    .filter(({ audience }) => audience !== null && MEMBER_AUDIENCES.includes(audience))
    .flatMap((section) => section.placements.map((placement) => ({ section, placement })))
    .filter(({ placement }) => rank(placement) !== undefined && placement.can_open && isDailyClose(placement.title))
    .sort(
      ({ placement: one }, { placement: other }) =>
        (rank(one) ?? 0) - (rank(other) ?? 0) ||
        (one.sort_order ?? 0) - (other.sort_order ?? 0) ||
        caselessCollator.compare(one.title, other.title),
    )
  return first ? { placementId: first.placement.id, path: placementPath(first.section, first.placement) } : null
}
