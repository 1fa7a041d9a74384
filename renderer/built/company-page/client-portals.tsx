// Few pages show the person's own portals, which bring a lot with them, so their code comes when a page does.
import type { Db } from '@quendal/data'
import { clientLazy } from '@quendal/kit/lazy'
import type { OwnPortalListProps } from '../portal/own-portals/own-portal-list'
import type { OwnPortalRead } from '../portal/own-portals/read-own-portals'
import type { Destination } from './destination'

export const ClientPortals = clientLazy<OwnPortalListProps>(
  async () => (await import('../portal/own-portals/own-portal-list')).OwnPortalList,
)

export async function readClientPortals(
  db: Db,
  { organizationId, plan: { placement } }: Destination,
  zone: string | null,
  onlyBills: boolean,
): Promise<OwnPortalRead[] | null> {
  const placedId = placement?.item_kind === 'portal_page' ? placement.item_id : null
  try {
    const { readOwnPortals } = await import('../portal/own-portals/read-own-portals')
    const [read] = await Promise.all([
      readOwnPortals(db, organizationId, zone, { placedPortalId: placedId, onlyBills }),
      ClientPortals.preload(),
    ])
    return read
  } catch (failure) {
    console.error('[company page] her own portals could not be read:', failure)
    return null
  }
}
