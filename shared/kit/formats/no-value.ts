/** What the formats show in place of a value that is missing or cannot be read. */
export const NO_VALUE = '—'
