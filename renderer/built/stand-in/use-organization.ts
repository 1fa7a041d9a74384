import { IDLE_ORGANIZATION_SNAPSHOT, type OrganizationSnapshot } from '@quendal/auth/organization'
import type { PageConnection } from '@quendal/data'
import { useSyncExternalStore } from 'react'

const NOBODY = { subscribe: () => () => {}, snapshot: () => IDLE_ORGANIZATION_SNAPSHOT }

export function useOrganization(connection: PageConnection | null): OrganizationSnapshot {
  const { subscribe, snapshot } = connection?.organization ?? NOBODY
  return useSyncExternalStore(subscribe, snapshot)
}
