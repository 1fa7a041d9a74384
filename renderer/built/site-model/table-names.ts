import { capitalize } from '@quendal/kit/capitalize'

function singularWord(word: string): string {
  if (/[b-df-hj-np-tv-z]ies$/i.test(word)) return `${word.slice(0, -3)}y`
  if (/(?:ss|us|is|[^s])$/i.test(word)) return word
  return word.slice(0, /(?:sh|ch|x|z|ss)es$/i.test(word) ? -2 : -1)
}

/** The name of one of a table's rows: "Open Invoice" for "Open Invoices". */
export const singularOf = (name: string): string => name.trim().replace(/(?<!\S)\S+$/, singularWord)

const CLIENT_WORD = /^(?:(?:patient|client|customer|member|student|guest|tenant|resident|parent)s?|families|family)\s+/i

const isAbbreviation = (word: string) => word.length > 1 && /[A-Z]/.test(word) && word === word.toUpperCase()

/** A table's name as its client reads it. They need not be told that the notes are a client's. */
export function cleanTableName(name: string): string {
  const trimmed = name.trim()
  const words = trimmed.replace(CLIENT_WORD, '').split(/\s+/)
  return capitalize(words.map((word) => (isAbbreviation(word) ? word : word.toLowerCase())).join(' ')) || trimmed
}
