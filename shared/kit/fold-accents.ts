/** Most texts have nothing to fold, and tables search a great many. */
const PLAIN = /^[\0-~]*$/

/** The text as a search compares it: "sao" finds "São Paulo". */
export const foldAccents = (text: string): string =>
  (PLAIN.test(text) ? text : text.normalize('NFKD').replace(/\p{M}/gu, '')).toLowerCase()
