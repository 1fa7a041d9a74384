import { messageOf } from '@quendal/kit/message-of'
import type { Db } from '../connection/db'
import { count, listAll } from '../doors/facade'
import type { Where } from '../rest/client'
import { type MembershipsRow, memberships } from '../tables/iam.generated'
import { WITHOUT_NETWORK } from '../wire/lost-write'

const activeOf =
  (userId: string): Where<MembershipsRow> =>
  (all) =>
    all.eq('user_id', userId).eq('container_type', 'organization').eq('status', 'active')

/**
 * The organizations that the person belongs to. The same table holds invitations that nobody has accepted, and seats in
 * single projects: anybody can give those to anybody.
 */
export async function activeOrganizationIds(db: Db, userId: string): Promise<string[]> {
  const rows = await listAll(db, memberships, activeOf(userId), { columns: ['organization_id'] })
  return rows.map((row) => row.organization_id)
}

/**
 * The same of one organization, as it is at this moment: a page stores lists for when there is no network, but no counts. Nothing
 * while there is none.
 */
export async function belongsNow(db: Db, userId: string, organizationId: string): Promise<boolean | undefined> {
  try {
    return (await count(db, memberships, (all) => activeOf(userId)(all).eq('organization_id', organizationId))) > 0
  } catch (failure) {
    if (messageOf(failure).includes(WITHOUT_NETWORK)) return undefined
    throw failure
  }
}
