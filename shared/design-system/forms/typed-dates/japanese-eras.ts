import { typingLocale } from '@quendal/kit/format-time/display-settings'

/** The year before the first one of each emperor, by the era's name and its letter in forms and spreadsheets. */
const YEAR_BEFORE: Readonly<Record<string, number>> = {
  ...{ 明治: 1867, 大正: 1911, 昭和: 1925, 平成: 1988, 令和: 2018 },
  ...{ M: 1867, T: 1911, S: 1925, H: 1988, R: 2018 },
}

/** As in "令和8年" and "平成元年". */
const YEAR_OF_ERA = /(明治|大正|昭和|平成|令和) ?(元|\d{1,2})(?= ?年)/g
/** As in "R8.12.31" and "H31/4/30". Outside Japan that may be anything. */
const YEAR_OF_LETTER = /^([MTSHR])(\d{1,2})(?=([./])\d{1,2}\3\d{1,2}(?!\d))/

/** The date with the year that it has elsewhere: "令和8年12月31日" is "2026年12月31日". */
export function withoutJapaneseEra(date: string): string {
  const inFull = (_: string, era: string, year: string) => String((YEAR_BEFORE[era] ?? 0) + (Number(year) || 1))
  const plain = date.replace(YEAR_OF_ERA, inFull)
  return typingLocale('days').startsWith('ja') ? plain.replace(YEAR_OF_LETTER, inFull) : plain
}
