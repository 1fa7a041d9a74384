import { call, createDb, createTokenClient, mbrForUser } from '@quendal/data/calls'
import type { PlatformAddresses } from '../addresses'
import { type Network, withinReadTimeout } from '../requests'

/** The ids of the organizations that the person of this token belongs to. */
export function readOrganizationsOfPerson(
  { clock, fetch }: Network,
  { database, publishableKey }: Pick<PlatformAddresses, 'database' | 'publishableKey'>,
  token: string,
): Promise<readonly string[]> {
  return withinReadTimeout(clock, database, async (signal) => {
    const client = createTokenClient({
      url: database,
      publishableKey,
      accessToken: async () => token,
      fetch: (input, init) => fetch(input, { ...init, signal }),
    })
    const memberships = await call(createDb({ client }), mbrForUser, { p_container_type: 'organization' })
    // Anybody can invite anybody.
    return memberships.flatMap(({ container_id: id, status }) => (id && status === 'active' ? id : []))
  })
}
