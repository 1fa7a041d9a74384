import { settings } from '@quendal/settings'
import type { Clock, CookieJar, Profile } from '@quendal/window-layer/port'
import { createActiveOrgCookie, encodeActiveOrgSelection, YEAR_SECONDS } from '../organization-cookie'

export const SHARED_CHOICE = createActiveOrgCookie({ apexDomains: [settings.apexDomain] })

export const cookiePortOf = (profile: Pick<Profile, 'cookies'>): CookieJar => profile.cookies

/** Writes the person's choice into a cookie for every host of the platform. It rejects for ids that are no UUIDs. */
export async function holdOrganization(
  jar: CookieJar,
  origin: string,
  userId: string,
  organizationId: string,
  clock: Pick<Clock, 'now'> = Date,
): Promise<void> {
  const value = encodeActiveOrgSelection({ userId, organizationId })
  const address = `${origin}/`
  const options = SHARED_CHOICE.optionsForHost(new URL(origin).hostname)
  // An older host-only copy comes first in the jar, and would hide the apex-wide one that is written here.
  if (options.domain && (await copiesAt(jar, origin)).some(({ hostOnly }) => hostOnly)) {
    await jar.remove(address, options.name)
  }
  const expires = Math.floor(clock.now() / 1000) + YEAR_SECONDS
  await jar.set({ ...options, address, value, path: '/', secure: true, sameSite: 'lax', expires })
}

/** The organization that this person chose last in the jar's profile. */
export async function heldOrganization(jar: CookieJar, origin: string, userId: string): Promise<string | null> {
  const header = (await copiesAt(jar, origin)).map(({ name, value }) => `${name}=${value}`).join('; ')
  return SHARED_CHOICE.readFromCookieHeader(header, userId)
}

async function copiesAt(jar: CookieJar, origin: string) {
  return (await jar.get(`${origin}/`)).filter(({ name }) => name === SHARED_CHOICE.cookieName)
}
