const NUMBERING = /(?:nummer|numb?er|n[uú]m[eé]ro|číslo|nr|№)(?!\p{L})|(?<!\p{L})(?:no|n[°º])(?!\p{L})/iu

/**
 * Whether a column that is called so holds numbers, which may be written like days: in Poland, the twelfth invoice of January is
 * "12/01/2027".
 */
export const isNumbering = (header: string): boolean => NUMBERING.test(header)
