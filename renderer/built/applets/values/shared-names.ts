// Which surface values are values of the whole page, and under which key the page keeps them.
const PREFIX = 'page:'

/** The surface value through which an applet reaches a value of the page. */
export const nameOfPageValue = (name: string): string => PREFIX + name

/** Whether the page keeps the value, and the surface has no copy. */
export const isOwnedByPage = (name: string): boolean => name.startsWith(PREFIX)

/**
 * The applets of one organization share values. A window may show those of several, one after the other, and whoever writes
 * them for one must not learn what somebody has chosen in another.
 */
const placeOf = (organizationId: string) => `${organizationId}/`

export const sharedKeyOf = (name: string, organizationId: string): string =>
  placeOf(organizationId) + name.slice(PREFIX.length)

/** Null for a value of another organization. */
export function nameOfSharedKey(key: string, organizationId: string): string | null {
  const place = placeOf(organizationId)
  return key.startsWith(place) ? nameOfPageValue(key.slice(place.length)) : null
}
