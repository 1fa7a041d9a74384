/** The value of an attribute that is present and empty, or absent. */
export const flag = (on: unknown): '' | undefined => (on ? '' : undefined)

/** ARIA states come as a flag or as its text. */
export const isAriaTrue = (state: unknown): boolean => state === true || state === 'true'

/** One of the known words. Stored pages and records may give any other, so it is looked up with `ownValue`. */
export type Word<Known extends string> = Known | (string & {})

/** The words of a table of looks. */
export type WordOf<Table> = Word<keyof Table & string>

/** `data-*` attributes, for a piece that reads some of them or hands them on as a record. */
export type DataAttributes = { [name: `data-${string}`]: string | number | boolean | undefined }

/** The word when the table itself holds it, for a word that is also written to an attribute. */
export function knownWord<Known extends string>(
  table: Readonly<Record<Known, unknown>>,
  word: string | null | undefined,
): Known | undefined {
  return word != null && Object.hasOwn(table, word) ? (word as Known) : undefined
}
