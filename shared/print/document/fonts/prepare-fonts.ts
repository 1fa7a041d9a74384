// Finds out which fonts a document needs beside the body's own, and brings them.
import { settings as buildSettings } from '@quendal/settings'
import type { PdfWriter } from 'pdfmake/build/pdfmake.js'
import { mathNodeText, parseMathML } from '../../math/mathml-tree'
import { base64Of } from '../base64'
import type { LineSetter } from '../pdf/break-lines'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentTree } from '../tree/document-tree'
import { isArabic, isCjk, isEmoji, isHangul, isHebrew, isJoiner } from './characters'
import { type FontFaces, fontFaces, type OpenedFont } from './font-faces'
import { DEFAULT_FONT_LOADERS, type FontLoaders } from './font-loaders'
import { hyphenatorFor, isHyphenated } from './hyphenation'
import { loadBodyFontFiles, loadPdfWriter } from './pdf-writer'

/** All texts that may come to stand on a page. */
function documentText({ body, math, settings, bibliography }: DocumentTree): string {
  const { title, subtitle, author, date, toc, bibliographyTitle, header, footer } = settings
  const formulas = Array.from(math.values(), ({ mathml, error }) =>
    mathml && error === undefined ? mathNodeText(parseMathML(mathml)) : '',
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
  readonly symbols: number[]
}

/** The characters that the body's font lacks, by the font that may have them. */
function missingIn(text: string, faces: FontFaces): Missing {
  const missing: Missing = { emoji: [], cjk: [], arabic: [], hebrew: [], symbols: [] }
  for (const sign of new Set(text)) {
    const codePoint = sign.codePointAt(0) ?? 0
    if (codePoint < 32 || isJoiner(codePoint) || faces.body(codePoint)) continue
    if (isEmoji(codePoint)) missing.emoji.push(codePoint)
    else if (isCjk(codePoint) || isHangul(codePoint)) missing.cjk.push(codePoint)
    else if (isArabic(codePoint)) missing.arabic.push(codePoint)
    else if (isHebrew(codePoint)) missing.hebrew.push(codePoint)
    else missing.symbols.push(codePoint)
  }
  return missing
}

/** The first one that has a character draws it. The font of symbols has single Arabic letters, which don't join. */
const FALLBACKS = [
  { name: 'NotoEmoji', file: 'NotoEmoji.woff', kind: 'emoji', label: 'emoji' },
  { name: 'NotoArabic', file: 'NotoSansArabic.woff', kind: 'arabic', label: 'Arabic' },
  { name: 'NotoHebrew', file: 'NotoSansHebrew.woff', kind: 'hebrew', label: 'Hebrew' },
  { name: 'NotoSymbols', file: 'NotoSansMath.woff', kind: 'symbols', label: 'symbols' },
] as const

const notLoaded = (message: string) => ({
  code: 'glyph-substituted',
  message: `${message} (Word, EPUB and HTML keep them).`,
  remedy: `Check the internet connection (the font comes from ${new URL(buildSettings.releaseSite).host}) and export again.`,
})

/** The writer keeps each font for all documents of the page. */
const slotOf = (name: string) => Symbol.for(`quendal.print.document.font.${name}`)
const keptFont = (writer: PdfWriter, name: string) =>
  (writer as PdfWriter & Partial<Record<symbol, Uint8Array>>)[slotOf(name)]

function register(writer: PdfWriter, name: string, file: string, bytes: Uint8Array): OpenedFont {
  writer.addVirtualFileSystem({ [file]: base64Of(bytes) })
  writer.addFonts({ [name]: { normal: file, bold: file, italics: file, bolditalics: file } })
  Object.assign(writer, { [slotOf(name)]: bytes })
  return { name, bytes }
}

async function loadFallbacks(
  missing: Missing,
  language: string,
  loaders: FontLoaders,
  onNotice: RecordNotice,
): Promise<OpenedFont[]> {
  const writer = await loadPdfWriter()
  const single = FALLBACKS.filter(({ kind }) => missing[kind].length > 0).map(
    async ({ name, file, kind, label }): Promise<OpenedFont | undefined> => {
      const known = keptFont(writer, name)
      if (known) return { name, bytes: known }
      const load = loaders[kind] ?? DEFAULT_FONT_LOADERS[kind]
      const bytes = await Promise.resolve()
        .then(load)
        .catch(() => null)
      if (bytes) return register(writer, name, file, bytes)
      onNotice(notLoaded(`The ${label} font could not be loaded, so some characters were left out of the PDF`))
      return undefined
    },
  )
  async function cjk(): Promise<OpenedFont[]> {
    if (missing.cjk.length === 0) return []
    const load = loaders.cjk ?? DEFAULT_FONT_LOADERS.cjk
    const fonts = await load(missing.cjk, language).catch(() => [])
    if (fonts.length === 0) {
      const message =
        'The Chinese / Japanese / Korean font could not be loaded, so those characters were left out of the PDF'
      onNotice(notLoaded(message))
    }
    return fonts.map(({ name, bytes }) => {
      const own = `NotoCJK_${name.replace(/\W/g, '_')}`
      return keptFont(writer, own) ? { name: own, bytes } : register(writer, own, `${name}.woff`, bytes)
    })
  }
  const [others, chinese] = await Promise.all([Promise.all(single), cjk()])
  return [...others.filter((font) => font !== undefined), ...chinese]
}

export interface PreparedFonts {
  readonly faces: FontFaces
  /** Absent where nothing is hyphenated. */
  readonly setter?: LineSetter
}

export async function prepareFonts(
  tree: DocumentTree,
  loaders: FontLoaders = {},
  onNotice: RecordNotice = () => {},
): Promise<PreparedFonts> {
  const { lang, hyphenate, fontSize } = tree.settings
  const files = await loadBodyFontFiles()
  const own = await fontFaces(files, fontSize, [])
  const text = documentText(tree)
  const fallbacks = await loadFallbacks(missingIn(text, own), lang, loaders, onNotice)
  const faces = fallbacks.length > 0 ? await fontFaces(files, fontSize, fallbacks) : own
  if (!hyphenate || !isHyphenated(lang, tree.body)) return { faces }

  const split = await hyphenatorFor(lang)
  if (split) return { faces, setter: { split, measure: faces.measure } }
  onNotice({
    code: 'setting-ignored',
    message: `The PDF is not hyphenated: there are no hyphenation patterns for the language "${lang}".`,
    remedy:
      'Set `lang:` in the settings to a language code such as en, en-GB, de, fr, es, it, pt, nl or sv — or `hyphenate: false`.',
  })
  return { faces }
}
