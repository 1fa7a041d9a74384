import { joinAddress, splitAddress } from './address-parts'

const CHAT_PATH = /^\/chat(\/(new|all|conversations|(conversations(\/a)?|a)\/[^/]+|[\da-fA-F]{8}-[\da-fA-F-]{27}))?\/?$/

const hasOldKey = (query: string) => new URLSearchParams(query).has('old')

/** A page that runs in the old mode opens its chat pages in the old mode too. */
export function withOldFlag(address: string, page: { readonly origin: string; readonly search: string }): string {
  if (!hasOldKey(page.search)) return address
  const parts = splitAddress(address)
  const path = parts.base.startsWith(`${page.origin}/`) ? parts.base.slice(page.origin.length) : parts.base
  if (!CHAT_PATH.test(path) || hasOldKey(parts.pairs.join('&'))) return address
  return joinAddress({ ...parts, pairs: [...parts.pairs, 'old=1'] })
}
