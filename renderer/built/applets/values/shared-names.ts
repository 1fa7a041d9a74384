// Which surface values are values of the whole page.
const PREFIX = 'page:'

/** The surface value through which an applet reaches a value of the page. */
export const nameOfPageValue = (name: string): string => PREFIX + name

/** The name under which the page keeps the value, of which the surface has no copy then. Null for one of its own. */
export const sharedNameOf = (name: string): string | null =>
  name.startsWith(PREFIX) ? name.slice(PREFIX.length) : null
