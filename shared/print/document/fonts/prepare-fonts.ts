// Finds out which fonts a document needs beside the body's own, and brings them.
import { settings as buildSettings } from '@quendal/settings'
import type { Font } from 'fontkit'
import type { PdfWriter } from 'pdfmake/build/pdfmake.js'
import { formulaLetters } from '../../math/formula-letters'
import { parseMathML } from '../../math/mathml-tree'
import { base64Of } from '../base64'
import type { LineSetter } from '../pdf/break-lines'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentTree } from '../tree/document-tree'
import { allBlocks } from '../tree/parts'
import { isArabic, isCjk, isEmoji, isHangul, isHebrew, isJoiner, isWinAnsi, THAI } from './characters'
import { type FontFaces, fontFaces, loadFontOpener, type OpenedFont } from './font-faces'
import { DEFAULT_FONT_LOADERS, type FontLoaders } from './font-loaders'
import { hyphenatorFor, isHyphenated } from './hyphenation'
import { withOwnShapes } from './own-shapes'
import { loadBodyFontFiles, loadPdfWriter, SIGNS_FONT } from './pdf-writer'

/** All texts that may come to stand on a page. */
function documentText({ body, math, settings, bibliography }: DocumentTree): string {
  const { title, subtitle, author, date, toc, bibliographyTitle, header, footer } = settings
  const formulas = Array.from(math.values(), ({ mathml, error }) =>
    mathml && error === undefined ? (formulaLetters(parseMathML(mathml)) ?? []).map(({ text }) => text).join('') : '',
  )
  const records = [bibliography, header, footer].map((record) => JSON.stringify(record) ?? '')
  return [body, ...formulas, title, subtitle, author, date, toc.title, bibliographyTitle, ...records]
    .filter(Boolean)
    .join('\n')
}

interface Missing {
  readonly emoji: number[]
  readonly cjk: number[]
  readonly arabic: number[]
  readonly hebrew: number[]
  readonly thai: number[]
  readonly symbols: number[]
}

/** The characters that the body's font lacks, by the font that may have them. */
function missingIn(text: string, faces: FontFaces): Missing {
  const missing: Missing = { emoji: [], cjk: [], arabic: [], hebrew: [], thai: [], symbols: [] }
  for (const sign of new Set(text)) {
    const codePoint = sign.codePointAt(0) ?? 0
    if (codePoint < 32 || isJoiner(codePoint) || faces.body(codePoint)) continue
    if (isEmoji(codePoint)) missing.emoji.push(codePoint)
    else if (isCjk(codePoint) || isHangul(codePoint)) missing.cjk.push(codePoint)
    else if (isArabic(codePoint)) missing.arabic.push(codePoint)
    else if (isHebrew(codePoint)) missing.hebrew.push(codePoint)
    else if (THAI.test(sign)) missing.thai.push(codePoint)
    else missing.symbols.push(codePoint)
  }
  return missing
}

interface Fallback {
  readonly name: string
  readonly file: string
  readonly kind: Exclude<keyof FontLoaders, 'cjk'>
  /** For the notice. */
  readonly label: string
}

/** The first one that has a character draws it. The font of symbols has single Arabic letters, which don't join. */
const FALLBACKS: readonly (Fallback & { readonly kind: keyof Missing })[] = [
  { name: 'NotoEmoji', file: 'NotoEmoji.woff', kind: 'emoji', label: 'emoji' },
  { name: 'NotoArabic', file: 'NotoSansArabic.woff', kind: 'arabic', label: 'Arabic' },
  { name: 'NotoHebrew', file: 'NotoSansHebrew.woff', kind: 'hebrew', label: 'Hebrew' },
  { name: 'NotoThai', file: 'NotoSansThai.woff', kind: 'thai', label: 'Thai' },
  { name: 'NotoSymbols', file: 'NotoSansMath.woff', kind: 'symbols', label: 'symbols' },
]
/** Has what those lack, and whole blocks of code. */
const SIGNS: Fallback = { name: SIGNS_FONT, file: 'DejaVuSansMono.woff', kind: 'signs', label: 'signs' }

const notLoaded = (message: string) => ({
  code: 'glyph-substituted',
  message: `${message} (Word, EPUB and HTML keep them).`,
  remedy: `Check the internet connection (the font comes from ${new URL(buildSettings.releaseSite).host}) and export again.`,
})

/** The writer keeps each font for all documents of the page. */
const slotOf = (name: string) => Symbol.for(`quendal.print.document.font.${name}`)
const keptFont = (writer: PdfWriter, name: string) =>
  (writer as PdfWriter & Partial<Record<symbol, Uint8Array>>)[slotOf(name)]

function register(writer: PdfWriter, name: string, font: string | Font, bytes: Uint8Array): OpenedFont {
  if (typeof font === 'string') writer.addVirtualFileSystem({ [font]: base64Of(bytes) })
  writer.addFonts({ [name]: { normal: font, bold: font, italics: font, bolditalics: font } })
  Object.assign(writer, { [slotOf(name)]: bytes })
  return { name, bytes }
}

/** Brings fonts, each once a page. */
class FallbackFonts {
  constructor(
    private readonly writer: PdfWriter,
    private readonly loaders: FontLoaders,
    private readonly onNotice: RecordNotice | undefined,
  ) {}

  async load({ name, file, kind, label }: Fallback): Promise<readonly OpenedFont[]> {
    const known = keptFont(this.writer, name)
    if (known) return [{ name, bytes: known }]
    const load = this.loaders[kind] ?? DEFAULT_FONT_LOADERS[kind]
    const bytes = await Promise.resolve()
      .then(load)
      .catch(() => null)
    if (bytes) {
      const font = kind === 'arabic' ? withOwnShapes((await loadFontOpener())(bytes)) : file
      return [register(this.writer, name, font, bytes)]
    }
    this.onNotice?.(notLoaded(`The ${label} font could not be loaded, so some characters were left out of the PDF`))
    return []
  }

  async loadChinese(codePoints: readonly number[], language: string): Promise<readonly OpenedFont[]> {
    if (codePoints.length === 0) return []
    const load = this.loaders.cjk ?? DEFAULT_FONT_LOADERS.cjk
    const areLetters = codePoints.some((codePoint) => isCjk(codePoint) || isHangul(codePoint))
    const areNeeded = areLetters && this.onNotice !== undefined
    const fonts = await load(codePoints, language, areNeeded).catch(() => [])
    if (fonts.length === 0 && areLetters) {
      const message =
        'The Chinese / Japanese / Korean font could not be loaded, so those characters were left out of the PDF'
      this.onNotice?.(notLoaded(message))
    }
    return fonts.map(({ name, bytes }) => {
      const own = `NotoCJK_${name.replace(/\W/g, '_')}`
      return keptFont(this.writer, own) ? { name: own, bytes } : register(this.writer, own, `${name}.woff`, bytes)
    })
  }
}

/** Whether there is a block of code that the PDF standard's own font can't write. */
const hasCodeWithSigns = (tree: DocumentTree) =>
  allBlocks(tree).some((block) => block.type === 'code' && !isWinAnsi(block.value.replaceAll('\n', '')))

export interface PreparedFonts {
  readonly faces: FontFaces
  /** Absent where nothing is hyphenated. */
  readonly setter?: LineSetter
}

/** Without `onNotice` the text is only measured, and no letter of it is worth a long wait. */
export async function prepareFonts(
  tree: DocumentTree,
  loaders: FontLoaders = {},
  onNotice?: RecordNotice,
): Promise<PreparedFonts> {
  const { lang, hyphenate, fontSize } = tree.settings
  const files = await loadBodyFontFiles()
  const own = await fontFaces(files, fontSize, [])
  const text = documentText(tree)
  const missing = missingIn(text, own)
  const fonts = new FallbackFonts(await loadPdfWriter(), loaders, onNotice)
  const needed = FALLBACKS.filter(({ kind }) => missing[kind].length > 0).map((font) => fonts.load(font))
  const found = (await Promise.all([...needed, fonts.loadChinese(missing.cjk, lang)])).flat()
  let faces = found.length > 0 ? await fontFaces(files, fontSize, found) : own

  const leftBy = ({ fallbacks }: FontFaces) =>
    [...missing.emoji, ...missing.symbols].filter((codePoint) => !fallbacks.some(({ has }) => has(codePoint)))
  if (leftBy(faces).length > 0 || hasCodeWithSigns(tree)) {
    found.push(...(await fonts.load(SIGNS)))
    faces = await fontFaces(files, fontSize, found)
    // The font of Japanese has signs such as ① too.
    const last = await fonts.loadChinese(leftBy(faces), lang)
    if (last.length > 0) faces = await fontFaces(files, fontSize, [...found, ...last])
  }
  if (!hyphenate || !isHyphenated(lang, tree.body)) return { faces }

  const split = await hyphenatorFor(lang)
  if (split) return { faces, setter: { split, measure: faces.measure } }
  onNotice?.({
    code: 'setting-ignored',
    message: `The PDF is not hyphenated: there are no hyphenation patterns for the language "${lang}".`,
    remedy:
      'Set `lang:` in the settings to a language code such as en, en-GB, de, fr, es, it, pt, nl or sv — or `hyphenate: false`.',
  })
  return { faces }
}
