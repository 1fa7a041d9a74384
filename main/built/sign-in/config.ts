import { settings } from '@quendal/settings'

// The auth server accepts only the redirect addresses registered for our client id: these change only with that.
const LIVE_REDIRECT_PORT = 22170
const DEV_REDIRECT_PORT = 22270
const REDIRECT_PATH = '/auth/callback'

export interface BuiltAuthConfig {
  readonly databaseUrl: string
  readonly publishableKey: string
  readonly clientId: string
  readonly redirectPort: number
  readonly redirectPath: string
  readonly scope: string
}

/** Fixed when the copy is built, like the built page's own addresses. The environment never moves it. */
export function builtAuthConfig(packaged: boolean): BuiltAuthConfig {
  return {
    databaseUrl: settings.database,
    publishableKey: settings.publishableKey,
    clientId: settings.oauthClientId,
    redirectPort: packaged ? LIVE_REDIRECT_PORT : DEV_REDIRECT_PORT,
    redirectPath: REDIRECT_PATH,
    scope: 'email profile',
  }
}

export function redirectUri({ redirectPort, redirectPath }: BuiltAuthConfig): string {
  return `http://localhost:${redirectPort}${redirectPath}`
}
