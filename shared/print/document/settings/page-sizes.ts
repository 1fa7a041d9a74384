import { typingLocale } from '@quendal/kit/format-time/display-settings'
import { PAPER_SIZES } from '../../paper-sizes'

const POINTS_PER_MM = 72 / 25.4

function pageOf(paper: keyof typeof PAPER_SIZES, label: string) {
  const [width, height] = PAPER_SIZES[paper]
  const inPoints = (side: number) => Math.round(side * POINTS_PER_MM * 100) / 100
  return { width: inPoints(width), height: inPoints(height), label }
}

/** The upright pages of documents, in points. */
export const PAGE_SIZES = {
  letter: pageOf('letter', 'Letter'),
  legal: pageOf('legal', 'Legal'),
  tabloid: pageOf('ledger', 'Tabloid'),
  executive: pageOf('executive', 'Executive'),
  a3: pageOf('a3', 'A3'),
  a4: pageOf('a4', 'A4'),
  a5: pageOf('a5', 'A5'),
  b5: pageOf('b5', 'B5'),
}

export type PageSizeKey = keyof typeof PAGE_SIZES

const isPageSize = (name: string): name is PageSizeKey => Object.hasOwn(PAGE_SIZES, name)

/** Offices elsewhere have A4. */
const REGIONS_WITH_LETTER = 'BZ CA CL CO CR GT MX NI PA PH PR SV US VE'.split(' ')

/** What the person's own printer most likely holds. */
export function usualPageSize(): PageSizeKey {
  const { region = 'US' } = new Intl.Locale(typingLocale('days')).maximize()
  return REGIONS_WITH_LETTER.includes(region) ? 'letter' : 'a4'
}

/** The size that words like "A4 paper" or "a4 landscape" name. */
export function pageSizeIn(text: string): PageSizeKey | undefined {
  const name = text
    .toLowerCase()
    .replace(/paper$/, '')
    .replace(/[\s-]+/g, '')
  const words: readonly string[] = name.match(/[a-z]+\d*/g) ?? []
  return words.find(isPageSize)
}
