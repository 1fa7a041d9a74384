/**
 * The first of each stands for the others. Word processors curve what keyboards write straight, and the apostrophe within a
 * Ukrainian or an Uzbek word is a letter of its own to some programs.
 */
export const QUOTES = [`'‘’ʻʼ`, `"“”„«»`] as const

/** The text with the quotes that every keyboard has. */
export const withPlainQuotes = (text: string): string => text.replace(/[‘’ʻʼ]/g, "'").replace(/[“”„«»]/g, '"')
