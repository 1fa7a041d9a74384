// What the phone-number kernel has to know of the world: the lengths and the ranges of each country's numbers, and the
// digits of all scripts. Engines know the digits too, but those of the Unicode of their own day.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { PROJECT_FOLDER } from '../project'
import { GENERATED_NOTE, licenceOf } from './icons/sources'

type NumberType = [pattern: string, lengths?: number[]] | 0
type Region = readonly unknown[] & {
  readonly 2: string
  readonly 3: readonly number[]
  readonly 11: readonly NumberType[]
}

interface Metadata {
  readonly country_calling_codes: Readonly<Record<string, readonly string[]>>
  readonly countries: Readonly<Record<string, Region>>
  readonly nonGeographic: Readonly<Record<string, Region>>
}

/** Where a leading national prefix can be part of a number, only the ranges tell. */
const NEED_PATTERNS = [7, 55, 57, 62, 66, 81, 82, 91, 250, 359, 370, 375, 591, 598]

/** Checked against the result, so that a change in the library's data is noticed. */
const KNOWN_LENGTHS = '1:10,7:10/14,20:8-10,27:5-10,30:10-12,31:5-11,32:8/9,33:9,34:9'
const DIGIT_BLOCKS = 76
const FIRST_BLOCK = 0x660
const LAST_BLOCK = 0x1fbf0
/** Newer than the Unicode of this Node. */
const LATER_BLOCKS = [0x11de0]

function metadata(): Metadata {
  return JSON.parse(readFileSync(join(PROJECT_FOLDER, 'node_modules/libphonenumber-js/metadata.full.json'), 'utf8'))
}

/** Such as "8-10/12". Two lengths are no range: a person reads "8 or 9". */
function rangesOf(lengths: readonly number[]): string {
  const ranges: [low: number, high: number][] = []
  for (const length of [...new Set(lengths)].sort((one, other) => one - other)) {
    const last = ranges.at(-1)
    if (last?.[1] === length - 1) last[1] = length
    else ranges.push([length, length])
  }
  const written = ranges.map(([low, high]) => {
    if (low === high) return low
    return `${low}${high === low + 1 ? '/' : '-'}${high}`
  })
  return written.join('/')
}

function digitZeros(): number[] {
  const digits = /^\p{Nd}$/u
  const zeros = new Set(LATER_BLOCKS)
  for (let code = 0x3a; code <= 0x10ffff; code++) {
    if (!digits.test(String.fromCodePoint(code))) continue
    zeros.add(code)
    // Each script has its ten digits in a row.
    code += 9
  }
  return [...zeros].sort((one, other) => one - other)
}

export default async () => {
  const { country_calling_codes: codes, countries, nonGeographic } = metadata()
  const regionsOf = (code: string): Region[] =>
    codes[code]?.map((name) => countries[name]).filter((region) => region !== undefined) ?? []
  const lengths = [
    ...Object.keys(codes).map((code) => [code, regionsOf(code).flatMap((region) => region[3])] as const),
    ...Object.entries(nonGeographic).map(([code, region]) => [code, region[3]] as const),
  ].sort(([one], [other]) => Number(one) - Number(other))
  const lengthRows = lengths
    // Canada's short numbers can be dialled within Canada only.
    .map(([code, all]) => `${code}:${rangesOf(code === '1' ? all.filter((length) => length === 10) : all)}`)
    .join(',')
  if (!lengthRows.startsWith(`${KNOWN_LENGTHS},`)) throw new Error('The lengths of well-known countries differ.')

  const patterns = NEED_PATTERNS.map((code) => {
    const types = regionsOf(String(code)).flatMap((region) => region[11])
    const ranges = new Set(types.flatMap((type) => (type ? [type[0]].filter(Boolean) : [])))
    return `  ${code}: ${JSON.stringify([...ranges].join('|'))},`
  })

  const zeros = digitZeros()
  if (zeros.length !== DIGIT_BLOCKS || zeros[0] !== FIRST_BLOCK || zeros.at(-1) !== LAST_BLOCK) {
    throw new Error(`There are ${zeros.length} blocks of digits, not ${DIGIT_BLOCKS}.`)
  }
  return {
    'shared/design-system/content/contacts/phone/numbering.generated.ts': [
      `// ${GENERATED_NOTE}`,
      '/*! Numbering plans from libphonenumber-js, whose data is that of libphonenumber (Apache License 2.0).',
      '',
      licenceOf('libphonenumber-js'),
      '*/',
      '',
      '/** How many digits follow each country code: "code:length/low-high". */',
      `export const NUMBER_LENGTH_ROWS = ${JSON.stringify(lengthRows)}`,
      '',
      '/** What whole numbers look like. */',
      'export const NUMBER_PATTERN_ROWS = {',
      ...patterns,
      '} as const',
      '',
    ].join('\n'),
    'shared/kit/texts/digit-zeros.generated.ts': [
      `// ${GENERATED_NOTE}`,
      '',
      '/** The zero of each script; its other digits follow. */',
      `export const DIGIT_ZEROS = ${JSON.stringify(zeros)}`,
      '',
    ].join('\n'),
  }
}
