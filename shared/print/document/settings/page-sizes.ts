/** Upright pages, in points. */
export const PAGE_SIZES = {
  letter: { width: 612, height: 792, label: 'Letter' },
  legal: { width: 612, height: 1008, label: 'Legal' },
  tabloid: { width: 792, height: 1224, label: 'Tabloid' },
  executive: { width: 522, height: 756, label: 'Executive' },
  a3: { width: 841.89, height: 1190.55, label: 'A3' },
  a4: { width: 595.28, height: 841.89, label: 'A4' },
  a5: { width: 419.53, height: 595.28, label: 'A5' },
  b5: { width: 498.9, height: 708.66, label: 'B5' },
} as const

export type PageSizeKey = keyof typeof PAGE_SIZES

const isPageSize = (name: string): name is PageSizeKey => Object.hasOwn(PAGE_SIZES, name)

/** The size that words like "A4 paper" or "a4 landscape" name. */
export function pageSizeIn(text: string): PageSizeKey | undefined {
  const name = text
    .toLowerCase()
    .replace(/paper$/, '')
    .replace(/[\s-]+/g, '')
  const words: readonly string[] = name.match(/[a-z]+\d*/g) ?? []
  return words.find(isPageSize)
}
