import { mapData, success } from '@quendal/data/results'
import { recordsOf, textOr } from '@quendal/data/stored-values'
import type { RecordsResult } from '@quendal/data/types'
import { type RecordsDataSource, recordsDoorCaller } from './doors'
import type { RecordLink } from './values'

export interface LinkLabel {
  readonly id: string
  /** Empty when the record is gone or the person may not see it. */
  readonly label: string
}

/** One label for each link, in their order. Without an organization, any of the person's may hold them. */
export async function linkLabels(
  dataSource: RecordsDataSource,
  organizationId: string | null,
  links: readonly RecordLink[],
): Promise<RecordsResult<LinkLabel[]>> {
  if (links.length === 0) return success([])
  const args = { p_organization_id: organizationId, p_links: links.map(({ token, id }) => ({ token, id })) }
  return mapData(await recordsDoorCaller({ dataSource })('link_labels', args, 'linkLabels'), (rows) => {
    const labels = new Map(recordsOf(rows).map(({ token, id, label }) => [`${token}:${id}`, label]))
    return links.map(({ token, id }) => ({ id, label: textOr(labels.get(`${token}:${id}`), '') }))
  })
}
