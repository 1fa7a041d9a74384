const ESCAPES = /\\(?:["\\/bfnrt'\n\r]|u[\dA-Fa-f]{4}|)/g

/** The relaxed readers drop a backslash that begins no escape, and `\alpha` would lose its own. */
export const withWholeBackslashes = (text: string): string =>
  text.replace(ESCAPES, (found) => (found === '\\' ? '\\\\' : found))
