import { bindTokenSession } from '@quendal/auth/custody'
import type { Platform } from '@quendal/local-platform/start'
import { createDb, type DbOptions } from '../connection/db'
import type { PagePlatform } from '../page/addresses'
import { createPageTokenClient, type PageTokenClientOptions } from '../page/page-client'

export const pagePlatformOf = ({ settings, fetch }: Platform): PagePlatform => ({ ...settings, fetch })

/** A page's connection to a started platform, with whatever token `session` returns. */
export function dbOnPlatform(
  { settings, fetch }: Platform,
  session: PageTokenClientOptions['session'],
  options: Omit<DbOptions, 'client'> = {},
) {
  const client = createPageTokenClient({
    url: settings.database,
    publishableKey: settings.publishableKey,
    session,
    fetch,
  })
  return createDb({ client, ...options })
}

/** The same as this demo person. */
export async function personDb(platform: Platform, person: { email: string }, options?: Omit<DbOptions, 'client'>) {
  const { access_token } = await platform.control.session(person)
  return dbOnPlatform(platform, () => access_token, options)
}

/** The same with a token that has just expired. `renewals` counts how often a new one was asked for. */
export async function expiredDb(platform: Platform, person: { email: string }) {
  let { access_token: token } = await platform.control.session(person, -1)
  const db = dbOnPlatform(platform, () => token)
  const expired = { db, renewals: 0 }
  bindTokenSession(db.client, {
    accessToken: () => token,
    async refresh() {
      expired.renewals++
      token = (await platform.control.session(person)).access_token
      return token
    },
  })
  return expired
}

export const restRequests = ({ control }: Platform) => control.requests({ path: '/rest/v1' })
