export interface FontSubset {
  /** Without its ending. */
  readonly file: string
  readonly ranges: readonly (readonly [first: number, last: number])[]
}

const SOURCE = /url\(\.\/files\/([\w-]+)\.woff\)/
const RANGES = /unicode-range:([^;}]*)/

/** Which files a font was cut into, and which characters each of them holds. */
export const parseUnicodeRangeCss = (css: string): FontSubset[] =>
  css
    .split('@font-face')
    .slice(1)
    .flatMap((face) => {
      const file = SOURCE.exec(face)?.[1]
      const written = RANGES.exec(face)?.[1]
      if (file === undefined || written === undefined) return []
      const ranges = written.split(',').map((range): [number, number] => {
        const [first = 0, last = first] = range
          .trim()
          .replace(/^U\+/i, '')
          .split('-')
          .map((hex) => Number.parseInt(hex, 16))
        return [first, last]
      })
      return [{ file, ranges }]
    })

export const holds = ({ ranges }: FontSubset, codePoint: number): boolean =>
  ranges.some(([first, last]) => codePoint >= first && codePoint <= last)
