// The PDF writer with its own fonts, set up once a page.
import type { PdfWriter } from 'pdfmake/build/pdfmake.js'
import { loadPart } from '../load-part'

const fontFiles = (normal: string, bold: string, italics: string, bolditalics: string) => ({
  normal,
  bold,
  italics,
  bolditalics,
})

export const BODY_FONT = 'Roboto'
export const CODE_FONT = 'Courier'
/** For code that Courier can't write. Its letters are of equal width too. */
export const SIGNS_FONT = 'DejaVuMono'
export const BODY_FONT_FILES = fontFiles(
  'Roboto-Regular.ttf',
  'Roboto-Medium.ttf',
  'Roboto-Italic.ttf',
  'Roboto-MediumItalic.ttf',
)
/** Names of the PDF standard, under which every reader has these fonts. */
const CODE_FONT_FILES = fontFiles('Courier', 'Courier-Bold', 'Courier-Oblique', 'Courier-BoldOblique')

const IS_SET_UP = Symbol.for('quendal.print.document.fonts')

/** The files of the body's font, as base64. */
export const loadBodyFontFiles = async (): Promise<Readonly<Record<string, string>>> =>
  (await loadPart(() => import('pdfmake/build/vfs_fonts.js'))).default

export async function loadPdfWriter(): Promise<PdfWriter> {
  const { default: writer } = await loadPart(() => import('pdfmake/build/pdfmake.js'))
  if (Object.hasOwn(writer, IS_SET_UP)) return writer
  const [files, { default: courier }] = await Promise.all([
    loadBodyFontFiles(),
    loadPart(() => import('pdfmake/build/standard-fonts/Courier.js')),
  ])
  writer.addVirtualFileSystem(files)
  writer.addFontContainer(courier)
  writer.addFonts({ [BODY_FONT]: BODY_FONT_FILES, [CODE_FONT]: CODE_FONT_FILES })
  // A document's pictures are loaded before it is written. What it names otherwise is none of the writer's business.
  writer.setUrlAccessPolicy(() => false)
  const known = Object.values(CODE_FONT_FILES)
  writer.localAccessPolicy = (path) => known.includes(path)
  Object.defineProperty(writer, IS_SET_UP, { value: true })
  return writer
}
