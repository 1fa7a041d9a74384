import { foldDigits } from '../../texts/fold-digits'
import { typingLocale } from '../format-time/display-settings'

/** Arabic groups digits by a sign that stands for nothing else, as apostrophes do. */
const SIGNS: Readonly<Record<string, string>> = { '٫': '.', '٬': "'", '٪': '%', '￡': '£', '￥': '¥', '￦': '₩' }

/** In books of Japan and Korea it stands before a loss: "▲500". Elsewhere it says that something has risen. */
const TRIANGLE = /^\s*[▲△](?=\s*[\d¥₩])/
const minusOf = (triangle: string) => (/^(?:ja|ko)/.test(typingLocale('numbers')) ? '-' : triangle)

/** French writes the country of a dollar behind its sign: "1 250 $ US". */
const DOLLAR_OF = /(?<=\d)(\s*)\$\s?(US|CA)N?(?=\)?\s*$)/

/** The number as English keyboards write its digits and signs: "￥１，２３４" is "¥1,234", "٤٫٥" is "4.5", and "5 $ US" is "5 US$". */
export function withPlainDigits(text: string): string {
  if (/^[\x20-#%-\x7e]*$/.test(text)) return text
  return foldDigits(text)
    .replace(/[٫٬٪￡￥￦\p{Cf}]/gu, (sign) => SIGNS[sign] ?? '')
    .replace(TRIANGLE, minusOf)
    .replace(DOLLAR_OF, '$1$2$$')
}
