// The one rule for addresses that come from stored pages and stored code.

/** Tabs, line breaks and backslashes are read away or turned by the browser: `/\host` leads to another site. */
const UNSAFE_CHARACTER = /[\\ \p{Cc}]/u
const SAFE_START = /^(?:https?:\/\/|mailto:|tel:|\/(?!\/)|#|\?)/i

/** Whether a link may lead there. */
export function isSafeAddress(address: unknown): address is string {
  return typeof address === 'string' && !UNSAFE_CHARACTER.test(address) && SAFE_START.test(address)
}

const UNSAFE_IN_IMAGE_PATH = /[\\\p{Cc}]/u

/** Whether an image may come from there: a secure site, a path of the page's own site, or the address itself. */
export function storedImageAddressOk(address: unknown): address is string {
  if (typeof address !== 'string') return false
  if (/^data:image\//i.test(address)) return true
  return /^(?:https:\/\/|\/(?!\/))/i.test(address) && !UNSAFE_IN_IMAGE_PATH.test(address)
}

/** As `storedImageAddressOk`, for each address of a `srcset`. */
export function storedImageSetOk(set: unknown): set is string {
  if (typeof set !== 'string') return false
  const addresses = addressesOfImageSet(set)
  return addresses.length > 0 && addresses.every(({ address }) => storedImageAddressOk(address))
}

/** The `srcset` with another address in the place of each. */
export function mapImageSet(set: string, map: (address: string) => string): string {
  let [mapped, end] = ['', 0]
  for (const { address, at } of addressesOfImageSet(set)) {
    mapped += set.slice(end, at) + map(address)
    end = at + address.length
  }
  return mapped + set.slice(end)
}

/** Cut as the browser cuts it. A comma alone ends no address, since `data:` addresses hold commas. */
function addressesOfImageSet(set: string): { address: string; at: number }[] {
  const addresses: { address: string; at: number }[] = []
  const candidate = /[\s,]*([^\s,]\S*)/y
  for (let found = candidate.exec(set); found?.[1]; found = candidate.exec(set)) {
    const [, written] = found
    addresses.push({ address: written.replace(/(?<!,),+$/, ''), at: candidate.lastIndex - written.length })
    if (written.endsWith(',')) continue
    // Its width or density, which may hold brackets with commas in them.
    const sizes = /(?:\([^)]*\)?|[^,(])*/y
    sizes.lastIndex = candidate.lastIndex
    sizes.exec(set)
    candidate.lastIndex = sizes.lastIndex
  }
  return addresses
}
