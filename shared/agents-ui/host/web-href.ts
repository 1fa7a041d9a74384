import { readHostCapability, useHostCapability } from '@quendal/rich-content/host'

export interface WebHref {
  readonly href: string
  /** It leads out of the application. */
  readonly external: boolean
}

declare module '@quendal/rich-content/blocks/app-bindings/app-record' {
  interface AppFunctions {
    /** The address of one of the web site's paths. */
    webHref(path: string): string
  }
}

function hrefOver(app: ReturnType<typeof readHostCapability<'app'>>, path: string): WebHref {
  const href = app?.webHref?.(path) ?? path
  return { href, external: /^https?:\/\//.test(href) }
}

export const webHrefOf = (path: string): WebHref => hrefOver(readHostCapability('app'), path)

/** The same as a hook, which draws anew when the host changes. */
export function useWebHref(path: string | null): WebHref | null {
  const app = useHostCapability('app')
  return path === null ? null : hrefOver(app, path)
}
