import { isUuid } from '@quendal/kit/format'
import { type PageStorage, pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf } from '@quendal/kit/unknown-value'

/** The organization this page last worked in. It holds one person's choice, and is nobody else's. */
export interface HeldOrganization {
  read(userId: string): string | null
  write(userId: string, organizationId: string): void
  clear(): void
}

export const HELD_ORGANIZATION_KEY = 'quendal.auth.active-organization'

export function heldOrganizationIn(storage: PageStorage, key = HELD_ORGANIZATION_KEY): HeldOrganization {
  return {
    read(userId) {
      const entry = storedJson(storage, key)
      const organizationId = fieldOf(entry, 'organizationId')
      return fieldOf(entry, 'userId') === userId && isUuid(organizationId) ? organizationId : null
    },
    write: (userId, organizationId) => storage.setItem(key, JSON.stringify({ userId, organizationId })),
    clear: () => storage.removeItem(key),
  }
}

export function heldOrganizationInMemory(): HeldOrganization {
  let entry: { readonly userId: string; readonly organizationId: string } | undefined
  return {
    read: (userId) => (entry?.userId === userId ? entry.organizationId : null),
    write(userId, organizationId) {
      entry = { userId, organizationId }
    },
    clear() {
      entry = undefined
    },
  }
}

/** Session storage outlives a reload and belongs to one page: a reload keeps the choice, a new window starts afresh. */
export function defaultHeldOrganization(): HeldOrganization {
  const storage = pageStorage('sessionStorage')
  return storage ? heldOrganizationIn(storage) : heldOrganizationInMemory()
}
