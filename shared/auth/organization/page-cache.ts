import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { CachedOrganizations, OrganizationCache } from './context'

const CACHE_KEY = 'quendal.auth.cached-organizations'

function isCachedOrganizations(value: unknown): value is CachedOrganizations {
  if (!isRecord(value) || !Array.isArray(value.memberships) || !Array.isArray(value.favourites)) return false
  return value.memberships.every((entry) => ['id', 'name'].every((name) => typeof fieldOf(entry, name) === 'string'))
}

/** The last person's organizations in local storage, so that a page opened offline still knows where it works. */
export function pageOrganizationCache(userId: () => string | null): OrganizationCache {
  return {
    userId,
    read(person) {
      const entry = storedJson(pageStorage('localStorage'), CACHE_KEY)
      const value = fieldOf(entry, 'value')
      return fieldOf(entry, 'userId') === person && isCachedOrganizations(value) ? value : null
    },
    write: (person, value) =>
      pageStorage('localStorage')?.setItem(CACHE_KEY, JSON.stringify({ userId: person, value })),
  }
}

/**
 * A page that starts signed out calls this: the desktop loads the page anew at a sign-out, often before the
 * former page's context has heard of it.
 */
export function forgetCachedOrganizations(): void {
  pageStorage('localStorage')?.removeItem(CACHE_KEY)
}
