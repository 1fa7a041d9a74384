import { isSafeAddress, mapImageSet, storedImageAddressOk, storedImageSetOk } from '@quendal/code-runtime/stored-page'

/** A link's address; null for one that could run something or lead to a place that it doesn't name. */
export const checkedHref = (address: unknown): string | null => (isSafeAddress(address) ? address : null)

const fromTheTop = (address: string, origin = ''): string => (/^\/(?!\/)/.test(address) ? origin + address : address)

type Lets = (address: string) => boolean

/**
 * The address that a picture is loaded from, if `lets` says so. Stored pages name their pictures from the top of the web
 * site.
 */
export const pictureAddress = (address: unknown, assetOrigin?: string, lets: Lets = () => true): string | null =>
  storedImageAddressOk(address) && lets(address) ? fromTheTop(address, assetOrigin) : null

/** As `pictureAddress`, for each address of a `srcset`. */
export function pictureSet(set: unknown, assetOrigin?: string, lets: Lets = () => true): string | null {
  if (!storedImageSetOk(set)) return null
  let isHeldBack = false
  const addresses = mapImageSet(set, (address) => {
    isHeldBack ||= !lets(address)
    return fromTheTop(address, assetOrigin)
  })
  return isHeldBack ? null : addresses
}
