const LINE_ENDS = /\r\n?|[\u2028\u2029]/g
/** They turn words round, or are keys to a terminal, as the one that empties its line. */
const UNSEEN_KEYS = /[\u202a-\u202e\u2066-\u2069]|[^\P{Cc}\t\n]/gu

/** Code without signs that nobody sees, and that change what runs once it is copied. Hebrew and Arabic words don't need them. */
export const codeAsItRuns = (code: string): string => code.replace(LINE_ENDS, '\n').replace(UNSEEN_KEYS, '')
