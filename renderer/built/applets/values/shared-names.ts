// Which surface values are values of the whole page.
const PREFIX = 'page:'

/** The surface value through which an applet reaches a value of the page. */
export const nameOfPageValue = (name: string): string => PREFIX + name

/** The value of the page that a surface value stands for, of which the surface has no copy. Null for any other. */
export const pageValueOf = (name: string): string | null => (name.startsWith(PREFIX) ? name.slice(PREFIX.length) : null)
