import type { Db } from '@quendal/data'
import type { ClientPartsOptions } from '../portal/parts-provider'
import type { PartsProvider } from '../site-data/site-page-parts'

/** What the page reads of its person beyond the company's own pages. Few pages show it, so its code comes when asked for. */
export function partsProvider(db: Db, options: ClientPartsOptions): PartsProvider {
  const client = async () => (await import('../portal/parts-provider')).clientParts(db, options)
  return {
    report: (failure, what) => console.error(`[company page] the ${what} could not be read:`, failure),
    appointments: async (organizationId) => (await client()).appointments?.(organizationId) ?? null,
    portalHome: async (organizationId) => (await client()).portalHome?.(organizationId) ?? null,
  }
}
