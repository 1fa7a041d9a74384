import { call, createDb, createTokenClient, mbrForUser, portalMe } from '@quendal/data/calls'
import type { PlatformAddresses } from '../addresses'
import { elementsOf, fieldsOf, filledText } from '../outside-values'
import { type Network, withinReadTimeout } from '../requests'

/** By their ids. */
export interface CompaniesOfPerson {
  readonly memberOf: readonly string[]
  /** Those that show them a portal. */
  readonly clientOf: readonly string[]
}

/** Asks the platform as the person of this token. */
export function readCompaniesOfPerson(
  { clock, fetch }: Network,
  { database, publishableKey }: Pick<PlatformAddresses, 'database' | 'publishableKey'>,
  token: string,
): Promise<CompaniesOfPerson> {
  return withinReadTimeout(clock, database, async (signal) => {
    const client = createTokenClient({
      url: database,
      publishableKey,
      accessToken: async () => token,
      fetch: (input, init) => fetch(input, { ...init, signal }),
    })
    const db = createDb({ client })
    const [memberships, portals] = await Promise.all([
      call(db, mbrForUser, { p_container_type: 'organization' }),
      call(db, portalMe, {}),
    ])
    return {
      // Anybody can invite anybody.
      memberOf: memberships.flatMap(({ container_id: id, status }) => (id && status === 'active' ? id : [])),
      clientOf: elementsOf(fieldsOf(portals).portals).flatMap(
        (portal) => filledText(fieldsOf(portal).organization_id) ?? [],
      ),
    }
  })
}
