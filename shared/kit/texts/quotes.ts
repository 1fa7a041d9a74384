/**
 * The first of each stands for the others. Word processors curve what keyboards write straight, and the apostrophe within a
 * Ukrainian or an Uzbek word is a letter of its own to some programs.
 */
export const QUOTES = [`'‘’ʻʼ`, `"“”„«»`] as const

const othersLike = (quotes: string) => new RegExp(`[${quotes.slice(1)}]`, 'g')
const [SINGLE, DOUBLE] = [othersLike(QUOTES[0]), othersLike(QUOTES[1])]

/** The text with the quotes that every keyboard has. */
export const withPlainQuotes = (text: string): string => text.replace(SINGLE, "'").replace(DOUBLE, '"')
