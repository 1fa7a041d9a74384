import { actorStamp } from '@quendal/records/actor'
import { createRecordsClient, type RecordsClient } from '@quendal/records/client'
import { createRecordChangeFeed } from './data/change-feed'
import type { AppletHostRoot } from './page-hosts'
import { readViewer } from './viewer'

/** The one client through which all applets of a page reach the record store. */
export async function makeRecordsClient(root: AppletHostRoot): Promise<RecordsClient> {
  const { userId, organizationIds, activeOrganizationId } = await readViewer(root)
  const { client, records } = root.options
  return createRecordsClient({
    dataSource: client,
    actor: actorStamp(userId),
    organizationId: activeOrganizationId,
    organizationIds,
    realtime: records?.realtime ?? createRecordChangeFeed(),
    ...(records?.knownDoors && { knownDoors: records.knownDoors }),
    onError: ({ code, message, where }) => root.report({ code, message, retryable: false, where: `records:${where}` }),
  })
}
