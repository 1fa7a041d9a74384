import { formatCount } from '@quendal/kit/format'

/** Whether the rows at hand are all that there are. */
export interface DrillSource {
  readonly paged?: boolean
  readonly total?: number | null
  readonly cap?: number | null
}

/** Why these rows can't be grouped in the page; nothing when they can. */
export function coverageNote(count: number, ceiling: number, source: DrillSource = {}): string | undefined {
  const { paged, total, cap } = source
  if (cap && cap > 0 && count >= cap) return `List capped at ${formatCount(cap)}: group on the server.`
  if (paged) return 'Rows load by page: group on the server.'
  if (total && total > count) {
    return `${formatCount(count)} of ${formatCount(total)} rows loaded: group on the server.`
  }
  if (count <= ceiling) return undefined
  return `${formatCount(count)} rows: past the ${formatCount(ceiling)} grouped here. Group on the server.`
}
