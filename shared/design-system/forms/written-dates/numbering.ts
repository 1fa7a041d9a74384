const NUMBERING = /(?:nummer|numb?er|n[uú]m[eé]ro|číslo|nr|№)(?!\p{L})|(?<!\p{L})(?:no(?=\.|\P{L}*$)|n[°º](?!\p{L}))/iu

/**
 * Whether a column that is called so holds numbers, which may be written like days: in Poland, the twelfth invoice of January is
 * "12/01/2027". Days stand under "No later than" and, in Brazil, "Pago no dia".
 */
export const isNumbering = (header: string): boolean => NUMBERING.test(header)
