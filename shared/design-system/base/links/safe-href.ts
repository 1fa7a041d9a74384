import { isScriptAddress } from '@quendal/kit/outbound'

/** Addresses come from records and content. One that would run a script leads nowhere. */
export const safeHref = (href: string | undefined) => (isScriptAddress(href) ? undefined : href)
