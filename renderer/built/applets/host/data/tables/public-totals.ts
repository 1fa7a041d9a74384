import { errorOfThrown, failure, mapStoreError, success } from '@quendal/data/results'
import { recordOf, recordsOf } from '@quendal/data/stored-values'
import type { AggregateRow, RecordsResult } from '@quendal/data/types'
import { spreadWithheldMeasures } from '@quendal/records/aggregates'
import type { RecordsClient } from '@quendal/records/client'
import type { AggregateInput } from '@quendal/records/client/aggregates'

/** Names the rows that an applet shows to visitors. */
export interface PublicDoor {
  readonly applet_id: string
  readonly alias: string
}

const WHERE = 'applet_public_totals'

/** Totals of what an applet shows to visitors, in the form of the records client's `recordAggregate`. */
export async function askPublicTotals(
  { config }: Pick<RecordsClient, 'config'>,
  door: PublicDoor,
  { groupBy, measures, bucket, filter, limit, splitMulti }: Omit<AggregateInput, 'table_id'>,
): Promise<RecordsResult<AggregateRow[]>> {
  const args = {
    p_door: door,
    p_group_by: groupBy ?? [],
    p_measures: measures ?? [],
    p_bucket: bucket ?? null,
    p_filter: filter ?? {},
    p_limit: limit ?? 200,
    p_split_multi: splitMulti === true,
  }
  try {
    const { data, error } = await config.dataSource.rpc(WHERE, args, { schema: 'app' })
    if (error) return failure(mapStoreError(error, WHERE))
    if (data === null || data === undefined) {
      const message = 'This Applet shows no totals to visitors.'
      return failure({ code: 'door', message, detail: { reason: 'not_public' } })
    }
    const rows = recordsOf(data).map((row) => ({
      ...row,
      groups: recordOf(row.groups),
      measures: recordOf(row.measures),
    }))
    return success(spreadWithheldMeasures(rows))
  } catch (thrown) {
    return failure(errorOfThrown(thrown, WHERE))
  }
}
