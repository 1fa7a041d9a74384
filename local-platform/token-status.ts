import type { Platform } from './start'

/** What the auth service says to an access token: 200 while its session lives, 403 once it has ended. */
export async function statusOfToken(
  { settings, fetch }: Pick<Platform, 'settings' | 'fetch'>,
  accessToken: string | null | undefined,
): Promise<number> {
  const headers = { apikey: settings.publishableKey, authorization: `Bearer ${accessToken}` }
  return (await fetch(`${settings.database}/auth/v1/user`, { headers })).status
}
