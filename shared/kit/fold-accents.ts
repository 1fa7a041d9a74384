/** The text as a search compares it: "sao" finds "São Paulo". */
export const foldAccents = (text: string): string => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase()
