/** Where the letters of a style begin among the characters of mathematics. */
interface LetterStyle {
  readonly capitals: number
  readonly small: number
  readonly digits?: number
  readonly greekCapitals?: number
  readonly greekSmall?: number
  /** Letters that had a character of their own before. */
  readonly others?: string
}

const STYLES: Readonly<Record<string, LetterStyle>> = {
  bold: { capitals: 0x1d400, small: 0x1d41a, digits: 0x1d7ce, greekCapitals: 0x1d6a8, greekSmall: 0x1d6c2 },
  'bold-italic': { capitals: 0x1d468, small: 0x1d482, greekCapitals: 0x1d71c, greekSmall: 0x1d736 },
  'double-struck': { capitals: 0x1d538, small: 0x1d552, digits: 0x1d7d8, others: 'ℂℍℕℙℚℝℤ' },
  script: { capitals: 0x1d49c, small: 0x1d4b6, others: 'ℬℰℱℋℐℒℳℛℯℊℴ' },
  'bold-script': { capitals: 0x1d4d0, small: 0x1d4ea },
  fraktur: { capitals: 0x1d504, small: 0x1d51e, others: 'ℭℌℑℜℨ' },
  'bold-fraktur': { capitals: 0x1d56c, small: 0x1d586 },
  'sans-serif': { capitals: 0x1d5a0, small: 0x1d5ba, digits: 0x1d7e2 },
  monospace: { capitals: 0x1d670, small: 0x1d68a, digits: 0x1d7f6 },
}

const RANGES = [
  ['capitals', 'A', 'Z'],
  ['small', 'a', 'z'],
  ['digits', '0', '9'],
  ['greekCapitals', 'Α', 'Ω'],
  ['greekSmall', 'α', 'ω'],
] as const

function styled(letter: string, style: LetterStyle): string {
  const other = Array.from(style.others ?? '').find((one) => one.normalize('NFKC') === letter)
  if (other !== undefined) return other
  const range = RANGES.find(([, first, last]) => letter >= first && letter <= last)
  const start = range && style[range[0]]
  if (!range || start === undefined) return letter
  return String.fromCodePoint(start + letter.charCodeAt(0) - range[1].charCodeAt(0))
}

/** The letters as characters that keep their style in any program; nothing for a style that has none. */
export function styledLetters(text: string, variant: string): string | undefined {
  const style = STYLES[variant]
  return style && Array.from(text, (letter) => styled(letter, style)).join('')
}
