export const QUIET_LINE = 'Paused while a chat that keeps everything on this computer is open'
export const QUIET_CODE = 'orvek_quiet'
export const QUIET_HEADER = 'x-orvek-quiet'
export const QUIET_STATUS = 425

const WRAPPING_FIELDS = ['error', 'cause', 'body', 'data', 'serverDetail', 'detail']
const LEVELS_SEARCHED = 3

/** Whether the value is, or wraps, an answer of the quiet gate. Such an answer is never shown as a failure. */
export function isQuietAnswer(value: unknown): boolean {
  return isQuietWithin(value, LEVELS_SEARCHED)
}

function isQuietWithin(value: unknown, levelsLeft: number): boolean {
  if (typeof value === 'string') return value.includes(QUIET_LINE)
  if (typeof value !== 'object' || value === null) return false
  const fields = value as Record<string, unknown>
  try {
    if (value instanceof Response && value.headers.has(QUIET_HEADER)) return true
    if (fields.code === QUIET_CODE || fields.status === QUIET_STATUS) return true
    if (typeof fields.message === 'string' && fields.message.includes(QUIET_LINE)) return true
    return levelsLeft > 0 && WRAPPING_FIELDS.some((name) => isQuietWithin(fields[name], levelsLeft - 1))
  } catch {
    // Anything can be thrown, also a record whose fields refuse to be read. The gate makes none of those.
    return false
  }
}
