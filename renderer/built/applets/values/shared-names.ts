// Which surface values are values of the whole page, and under which key the page keeps them.
const PREFIX = 'page:'

/** The surface value through which an applet reaches a value of the page. */
export const nameOfSharedKey = (key: string): string => PREFIX + key

/** Null for a value that is the applet's own. */
export const sharedKeyOf = (name: string): string | null => (name.startsWith(PREFIX) ? name.slice(PREFIX.length) : null)

/** Whether only the page keeps the value, and the surface has no copy. */
export const isOwnedByPage = (name: string): boolean => name.startsWith(PREFIX)

export const namesOfSharedKey = (key: string): readonly string[] => [nameOfSharedKey(key)]
