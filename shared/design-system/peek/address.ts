import { isScriptAddress } from '@quendal/kit/outbound'

/** Addresses come from records. One that would run a script counts as none. */
export const addressOf = (href: string | null | undefined): string | undefined =>
  href && !isScriptAddress(href) ? href : undefined

export const isWebAddress = (href: string): boolean => /^https?:\/\//i.test(href)
