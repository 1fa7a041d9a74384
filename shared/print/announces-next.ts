const LONGEST = 300

/**
 * Whether a paragraph would say nothing at the foot of a page, as "These are the prices:" does, or a line to sign on above the
 * names.
 */
export const announcesNext = (text: string): boolean => text.length <= LONGEST && /(?:[:：]|_{3,})\s*$/.test(text)
