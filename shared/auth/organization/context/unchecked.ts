import { favoritesFirst } from '../memberships'
import type { LoadSources } from './read'
import { type OrganizationSnapshot, organizationInUse, workingIn } from './snapshot'

/**
 * An earlier choice to go on with after a load has failed: this page's last one, else the cached one.
 * `readUserId` is the person the load found, if it got that far; nobody goes on in another person's organization.
 */
export async function earlierChoice(
  { cached, held }: LoadSources,
  previous: OrganizationSnapshot,
  readUserId: string | undefined,
): Promise<Omit<OrganizationSnapshot, 'status' | 'error'> | undefined> {
  if (!cached) return undefined
  if (organizationInUse(previous)) return previous
  try {
    const userId = readUserId ?? cached.userId()
    const kept = userId && (await cached.read(userId))
    if (!userId || !kept) return undefined
    const wanted = held.read(userId) ?? kept.organizationId
    const organization = kept.memberships.find(({ id }) => id === wanted)
    if (!organization) return undefined
    const { favourites, startupOrganizationId } = kept
    const memberships = favoritesFirst(kept.memberships, favourites)
    return { userId, ...workingIn(organization, 'held'), memberships, favourites, startupOrganizationId }
  } catch {
    // The cache cannot be read. The person is told why the load itself has failed.
    return undefined
  }
}
