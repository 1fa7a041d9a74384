/** What we call of the PDF writer, which brings no types. */
declare module 'pdfmake/build/pdfmake.js' {
  import type { Font } from 'fontkit'

  /** Names of files, or what reads them. */
  interface FontFiles {
    readonly normal: string | Font
    readonly bold: string | Font
    readonly italics: string | Font
    readonly bolditalics: string | Font
  }

  export interface FontContainer {
    readonly standardFonts: readonly unknown[]
    readonly fonts: Readonly<Record<string, FontFiles>>
  }

  export interface PdfWriter {
    addFontContainer(container: FontContainer): void
    /** Files as base64. */
    addVirtualFileSystem(files: Readonly<Record<string, string>>): void
    addFonts(fonts: Readonly<Record<string, FontFiles>>): void
    setUrlAccessPolicy(isAllowed: (address: string) => boolean): void
    localAccessPolicy?: (path: string) => boolean
    createPdf(definition: object): { getBuffer(): Promise<Uint8Array> }
  }

  const writer: PdfWriter
  export default writer
}

declare module 'pdfmake/build/vfs_fonts.js' {
  const files: Readonly<Record<string, string>>
  export default files
}

declare module 'pdfmake/build/standard-fonts/Courier.js' {
  import type { FontContainer } from 'pdfmake/build/pdfmake.js'

  const container: FontContainer
  export default container
}

declare module 'hyphen/*' {
  const language: {
    hyphenateSync(text: string, options: { readonly hyphenChar: string; readonly minWordLength: number }): string
  }
  export default language
}
