import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
import { NO_AMOUNTS, WRITTEN_AMOUNTS } from '@quendal/kit/testing/written-amounts'
import { expect, test } from 'vitest'
import { readTypedNumber } from './typed-number'

const GERMAN = 'de-DE'
const FRENCH = 'fr-FR'
const SWISS = 'de-CH'
const BRITISH = 'en-GB'

test.for([
  [
    '1.250',
    {
      [GERMAN]: 1250,
      [FRENCH]: 1.25,
      [SWISS]: 1.25,
      [BRITISH]: 1.25,
      'de-AT': 1250,
      'pt-PT': 1250,
      'fr-BE': 1250,
      'nb-NO': 1250,
    },
  ],
  ['1,250', { [GERMAN]: 1.25, [FRENCH]: 1.25, [SWISS]: 1250, [BRITISH]: 1250, 'en-US': 1250 }],
  ['€1,250', { 'pt-PT': 1250, [GERMAN]: 1250, 'nl-NL': 1.25, 'pt-BR': 1.25, [BRITISH]: 1250 }],
] as const)('"%s" alone is read as the computer writes numbers', ([text, readings]) => {
  for (const [language, number] of Object.entries(readings)) {
    onComputerIn(language)
    expect([language, readTypedNumber(text)]).toEqual([language, number])
  }
})

test.for([
  ['1.250,50', 1250.5],
  ['1 250,50', 1250.5],
  ['1\u00a0250,50', 1250.5],
  ['1\u202f250,50 €', 1250.5],
  ["1'250.50", 1250.5],
  ['CHF 1’250.50', 1250.5],
  ['1,250.50', 1250.5],
  ['(12.50)', -12.5],
  ['(1.250,50 €)', -1250.5],
  ['-0,5 %', -0.5],
  ['−0,5\u00a0%', -0.5],
  ['€ 3,50', 3.5],
  ['3,50 Euro', 3.5],
  ['Fr. 12.50', 12.5],
  ['12.50 Fr.', 12.5],
  ['CHF 1’250.–', 1250],
  ['12,- €', 12],
  [' €\u00a0-   ', 0],
  ['-\u00a0\u00a0 zł ', 0],
  ['- ab', undefined],
  ['-', undefined],
  ['12 - 15', undefined],
  [',5', 0.5],
  ['.5', 0.5],
  ['0,125', 0.125],
  ['£1,250', 1250],
  ['HUF 12,500', 12_500],
  ['12.500 Ft', 12_500],
  ['12.500 FCFA', 12_500],
  ['1.250.000', 1250000],
] as const)('"%s" is %s on every computer', ([text, number]) => {
  for (const locale of [GERMAN, FRENCH, SWISS, BRITISH, 'en-US']) {
    expect([locale, readTypedNumber(text, { locale })]).toEqual([locale, number])
  }
})

test.for([
  ['cs-CZ', '12.500 Kč', 12_500],
  ['cs-CZ', '12,500 Kč', 12.5],
  ['cs-CZ', '38.90 Kč', 38.9],
  ['cs-CZ', '1.659 €', 1.659],
  ['ja-JP', '▲12,500円', -12_500],
  ['ko-KR', '△ ₩500', -500],
  ['en-US', '▲500', 500],
] as const)('on a computer in %s, "%s" is %s', ([language, text, number]) => {
  onComputerIn(language)
  expect(readTypedNumber(text)).toBe(number)
})

test.for(WRITTEN_AMOUNTS)('"%s" is typed for %d in every country', ([text, number]) => {
  for (const locale of [GERMAN, FRENCH, SWISS, BRITISH, 'pl-PL']) {
    expect([locale, readTypedNumber(text, { locale })]).toEqual([locale, number])
  }
})

test.for(['R2m', 'R 2,5 m', 'CHF 2b', '3,4 G$', '1½', '2 ½ h', '10²', '<0.5', '≥ 100 €', '5 ‰'])(
  '"%s" is more than its digits say',
  (text) => {
    expect(readTypedNumber(text)).toBeUndefined()
  },
)

test.for([
  ['pt-BR', 'R$ 3 mi', undefined],
  ['en-US', 'R$ 3 mi', undefined],
  ['en-IN', '₹12.5L', undefined],
  ['hi-IN', '₹2.5 करोड़', undefined],
  ['cs-CZ', '1,25 mil. Kč', undefined],
  ['da-DK', '12,5 t kr.', undefined],
  ['th-TH', '3 ล้าน', undefined],
  ['en-IN', '12.5 L', 12.5],
  ['da-DK', '12,5 t', 12.5],
  ['en-US', '3 mi', 3],
  ['hi-IN', '500 भारतीय रुपए', 500],
  ['fr-FR', '3,50 €/kg', 3.5],
  ['fr-FR', '12,5 m²', 12.5],
] as const)('on a computer in %s, "%s" is %s, and no thousandth of it', ([language, text, number]) => {
  onComputerIn(language)
  expect(readTypedNumber(text)).toBe(number)
})

test.for([
  ['da-DK', 't', '12,5 t'],
  ['en-IN', 'L', '12.5 L'],
  ['en-GB', 'km', '12.5 m'],
] as const)('on a computer in %s, a column of %s takes "%s"', ([language, unit, text]) => {
  onComputerIn(language)
  expect(readTypedNumber(text, { unit })).toBe(12.5)
})

test.for([
  ['25 т. грн', undefined],
  ['25т ₴', undefined],
  ['25 т', 25],
  ['25 грн', 25],
] as const)('on a Ukrainian computer, "%s" is %s', ([text, number]) => {
  onComputerIn('uk-UA')
  expect(readTypedNumber(text)).toBe(number)
  expect(readTypedNumber(text, { unit: 'UAH' })).toBe(text === '25 т' ? undefined : number)
})

test.for(NO_AMOUNTS)('"%s" is no number', (text) => expect(readTypedNumber(text)).toBeUndefined())
