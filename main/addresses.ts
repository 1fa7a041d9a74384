import { settings } from '@quendal/settings'
import { parseAddress } from './places'

/** Where the platform is. The addresses are origins. */
export interface PlatformAddresses {
  readonly web: string
  readonly database: string
  readonly chat: string
  readonly publishableKey: string
}

/** The build's settings, or what the environment puts in their place. Throws for an address without an origin. */
export function platformAddresses(env: NodeJS.ProcessEnv): PlatformAddresses {
  const originOf = (variable: string, builtIn: string) => {
    const url = parseAddress(env[variable] || builtIn)
    if (url && url.origin !== 'null') return url.origin
    throw new Error(`company-app: ${variable} is not an absolute web address`)
  }
  return {
    web: originOf('COMPANY_APP_PLATFORM', settings.web),
    database: originOf('COMPANY_APP_DATABASE', settings.database),
    chat: originOf('COMPANY_APP_CHAT', settings.chat),
    publishableKey: env.COMPANY_APP_PUBLISHABLE_KEY || settings.publishableKey,
  }
}
