/** The language of texts that have none. */
export const PLAIN_TEXT = 'text'
