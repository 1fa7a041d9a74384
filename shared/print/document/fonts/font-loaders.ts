import { isHangul } from './characters'
import { fetchFontFile } from './fetch-font-file'
import {
  DEJAVU_MONO_FILE,
  NOTO_ARABIC_FILE,
  NOTO_CHINESE,
  NOTO_EMOJI_FILE,
  NOTO_HEBREW_FILE,
  NOTO_JAPANESE,
  NOTO_KOREAN,
  NOTO_SYMBOLS_FILE,
  NOTO_THAI_FILE,
} from './font-files'
import { type FontSubset, holds, parseUnicodeRangeCss } from './subset-ranges'

interface NamedFont {
  readonly name: string
  readonly bytes: Uint8Array
}

type FontLoader = () => Promise<Uint8Array | null | undefined>

/** Bring the characters that the PDF's own font lacks. */
export interface FontLoaders {
  readonly emoji?: FontLoader
  readonly symbols?: FontLoader
  /** Letters and signs of equal width, for code and drawn tables that the PDF standard's own font can't write. */
  readonly signs?: FontLoader
  readonly arabic?: FontLoader
  readonly hebrew?: FontLoader
  readonly thai?: FontLoader
  /** Answers fonts that together hold these characters, for a text of that language. Those that are needed are waited for. */
  readonly cjk?: (codePoints: readonly number[], language: string, areNeeded?: boolean) => Promise<readonly NamedFont[]>
}

/** Answers null for a file that can't be had. One that is needed is worth a long wait. */
export type ReadFontFile = (file: string, isNeeded?: boolean) => Promise<Uint8Array | null>

/** Finds the characters in fonts that are cut into many files. */
function cutFonts(readFile: (file: string) => Promise<Uint8Array | null>) {
  async function subsetsOf(name: string): Promise<FontSubset[]> {
    const css = await readFile(`${name}/400.css`)
    return css ? parseUnicodeRangeCss(new TextDecoder().decode(css)) : []
  }

  async function load(name: string, subsets: readonly FontSubset[]): Promise<NamedFont[]> {
    const fonts = await Promise.all(
      subsets.map(async ({ file }) => ({ name: file, bytes: await readFile(`${name}/files/${file}.woff`) })),
    )
    return fonts.filter((font): font is NamedFont => font.bytes !== null)
  }

  /** The characters in the first font that has them. */
  async function cover(codePoints: readonly number[], names: readonly string[]): Promise<NamedFont[]> {
    const [name, ...others] = names
    if (name === undefined || codePoints.length === 0) return []
    const subsets = await subsetsOf(name)
    const held = (codePoint: number) => subsets.some((subset) => holds(subset, codePoint))
    const needed = subsets.filter((subset) => codePoints.some((codePoint) => holds(subset, codePoint)))
    const missing = codePoints.filter((codePoint) => !held(codePoint))
    const [found, rest] = await Promise.all([load(name, needed), cover(missing, others)])
    return [...found, ...rest]
  }
  return cover
}

/** The loaders over a place that holds the fonts' packages. */
export function fontLoadersFrom(readFile: ReadFontFile): Required<FontLoaders> {
  return {
    emoji: () => readFile(NOTO_EMOJI_FILE),
    symbols: () => readFile(NOTO_SYMBOLS_FILE),
    signs: () => readFile(DEJAVU_MONO_FILE),
    arabic: () => readFile(NOTO_ARABIC_FILE),
    hebrew: () => readFile(NOTO_HEBREW_FILE),
    thai: () => readFile(NOTO_THAI_FILE),
    async cjk(codePoints, language, areNeeded = false) {
      const cover = cutFonts((file) => readFile(file, areNeeded))
      const isChinese = /^zh\b/i.test(language)
      const fonts = await Promise.all([
        cover(codePoints.filter(isHangul), [NOTO_KOREAN]),
        cover(
          codePoints.filter((codePoint) => !isHangul(codePoint)),
          isChinese ? [NOTO_CHINESE, NOTO_JAPANESE] : [NOTO_JAPANESE, NOTO_CHINESE],
        ),
      ])
      return fonts.flat()
    },
  }
}

export const DEFAULT_FONT_LOADERS: Required<FontLoaders> = fontLoadersFrom(fetchFontFile)
