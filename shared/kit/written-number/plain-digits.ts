import { foldDigits } from '../fold-digits'

/** Arabic groups digits by a sign that stands for nothing else, as apostrophes do. */
const SIGNS: Readonly<Record<string, string>> = { '٫': '.', '٬': "'", '٪': '%', '￡': '£', '￥': '¥', '￦': '₩' }

/** The number as English keyboards write its digits and signs: "￥１，２３４" is "¥1,234", and "٤٫٥" is "4.5". */
export const withPlainDigits = (text: string): string =>
  foldDigits(text).replace(/[٫٬٪￡￥￦\p{Cf}]/gu, (sign) => SIGNS[sign] ?? '')
