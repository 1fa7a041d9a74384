import { isScriptAddress } from '@quendal/kit/outbound'

/** Addresses come from records. One that would run a script counts as none. */
export const addressOf = (href: string | null | undefined): string | undefined =>
  href && !isScriptAddress(href) ? href : undefined

/** Whether it names its own kind, as "tel:" does, and so leads out of the app's pages. */
export const hasScheme = (href: string): boolean => /^[a-z][a-z\d+.-]*:/i.test(href)
