import { foldDigits } from '@quendal/kit/fold-digits'
import { countsBuddhistYears, inGregorianYears } from './buddhist-years'
import { withoutJapaneseEra } from './japanese-eras'
import { withGregorianDay } from './persian-days'

/** As in "2026年12月31日", "12月31日" and "2026년 12월 31일". */
const EAST_ASIAN_DAY = /(?:(\d{4}) ?[年년] ?)?(\d{1,2}) ?([月월]) ?(\d{1,2}) ?[日号號일]/gu
/** As in "Thứ Tư, 30 tháng 12, 2026", "30 thg 12" and "ngày 30 tháng 12 năm 2026". */
const VIETNAMESE_DAY =
  /(?:(?:thứ \p{L}+|chủ nhật),? )?(?:ngày )?(?<!\d)(\d{1,2}) (?:tháng|thg) (\d{1,2})(?!\d)(?:,? (?:năm )?(\d{4}))?/giu
/** As in "14時30分" and "2時半". */
const EAST_ASIAN_TIME = /(\d{1,2}) ?[時时点點시](?: ?(?:(\d{1,2}) ?[分분]|([半반])))?/gu
/** As in "午後2:30" and "오전 9:05". Noon and midnight may be 0. */
const EAST_ASIAN_HALF_DAY = /(?:(午前|上午|오전)|午後|下午|오후) ?(?:0?0(?=:)|(\d{1,2}))(:\d{2}(?::\d{2})?)/gu

/** As in "2:30 p. m.", which is Spanish, and "2:30 p.m.". */
const HALF_DAY = /(?<=\d\s?)([ap])\.\s?m\.?(?!\p{L})/giu

/** As in "2:30 م", which is Arabic, and "2:30 μ.μ.", which is Greek. Their mornings are "ص" and "π.μ.". */
const OTHER_HALF_DAY = /(?<=:\d{2})\s?(?:([صπ])|[مμ])(?:\.μ)?\.?(?!\p{L})/gu

/** As in "14.30 น.". */
const THAI_TIME = /(\d{1,2})[.:](\d{2}) ?น(?!\p{L})\.?/gu
const THAI = /\p{Script=Thai}/u
/** As in "วันพุธที่ 30 ธันวาคม พ.ศ. 2569". */
const THAI_WEEKDAY_OR_ERA = /^วัน\p{Script=Thai}+ที่|[พค]\.?ศ\.?(?= ?\d)/gu
/** As in "ธ.ค.". */
const POINT_IN_THAI = /(?<=\p{Script=Thai})\.(?=\p{Script=Thai})/gu
/** As in "30ธ.ค.69". */
const THAI_BESIDE_DIGIT = /(?<=\d)(?=\p{Script=Thai})|(?<=\p{Script=Thai}\.?)(?=\d)/gu

/**
 * Behind a whole date, as in "30/12/2026 14.30", "30 Desember 2026 pukul 14.30" and "30 de dezembro de 2026 às 14:30". "UTC" is no
 * such word.
 */
const TIME_WITH_POINTS =
  /(?<=(?:\d{4}|[./-]\d\d),?) (?:[\p{Ll}\p{Lo}][\p{Ll}\p{Lo}\p{M}]{0,5}\.? ){0,2}(\d{1,2}(?:[.:]\d\d){1,2})(?= ?(?:[ap]m)?$)/u

/** As in "31.12.2026 r.", "31 декабря 2026 г.", "31 грудня 2026 року" and "31. prosinca 2026. u 14:30". */
const YEAR_MARK = /(?<=\d{4})(?: ?(?:r(?:oku)?|г(?:ода)?|р(?:оку)?)\.?(?=$|,? (?:[ов] )?\d)|\.(?= u \d))/iu

/** "п'ятниця" is one word. */
const APOSTROPHE = /(?<=\p{L})['’](?=\p{L})/gu
export const withLetterForApostrophe = (text: string): string => text.replace(APOSTROPHE, 'ʼ')

const OTHER_DIGIT = /(?![\d０-９])\p{Nd}/u
const GREGORIAN_YEAR = /(?<!\d)(?:1[5-9]|2[0-3])\d\d(?!\d)/

/** A time in the digits and signs that English keyboards have. */
export const plainTime = (text: string): string =>
  // Macs write the letters of "1월" in parts, as in the names of files.
  foldDigits(text.normalize('NFC'))
    .replace(/\p{Cf}/gu, '')
    .replaceAll('،', ',')
    .replace(EAST_ASIAN_TIME, (_, hours, minutes = '00', half) => `${hours}:${half ? '30' : minutes.padStart(2, '0')}`)
    .replace(EAST_ASIAN_HALF_DAY, (_, morning, hours = '12', rest) => ` ${hours}${rest} ${morning ? 'am' : 'pm'}`)
    .replace(THAI_TIME, '$1:$2')

const plainThai = (date: string): string =>
  date.replace(THAI_WEEKDAY_OR_ERA, '').replace(POINT_IN_THAI, '').replace(THAI_BESIDE_DIGIT, ' ').trim()

/**
 * The same for a date, parted by blanks: "２０２６年１２月３１日" is "2026 12月 31", and a Thai or Japanese year the one that it is
 * elsewhere, as is a day in Iran. Elsewhere, a year in Persian digits is often one of another calendar: such a text stays as it
 * is, which nobody reads as a day.
 */
export function plainDate(text: string): string {
  const isThai = THAI.test(text)
  const written = withLetterForApostrophe(plainTime(text))
    .replace(HALF_DAY, '$1m')
    .replace(OTHER_HALF_DAY, (_, morning) => (morning ? ' am' : ' pm'))
  const plain = withGregorianDay(inGregorianYears(isThai ? plainThai(written) : written, isThai))
  if (OTHER_DIGIT.test(text) && !GREGORIAN_YEAR.test(plain) && !countsBuddhistYears()) return text
  return withoutJapaneseEra(plain)
    .replace(EAST_ASIAN_DAY, (_, year = '', month, sign, day) => `${year} ${month}${sign} ${day} `)
    .replace(VIETNAMESE_DAY, (_, day, month, year = '') => `${year} ${month}月 ${day}`)
    .trim()
    .replace(YEAR_MARK, '')
    .replace(TIME_WITH_POINTS, (_, time) => ` ${time.replaceAll('.', ':')}`)
}
