import css from 'katex/dist/katex.min.css?raw'

/**
 * The library's style sheet names each font in three formats. Were it imported as it is, a page's bundle would carry them
 * all; every engine that runs these pages reads the smallest.
 */
const FONTS: Readonly<Record<string, string>> = import.meta.glob('../../../../node_modules/katex/dist/fonts/*.woff2', {
  query: '?url',
  import: 'default',
  eager: true,
})

const OTHER_FORMATS = /,url\([^)]*\.(?:woff|ttf)\) format\("[a-z]+"\)/g

export function addMathStyles(): void {
  if (typeof document === 'undefined') return
  const addresses = new Map(Object.entries(FONTS).map(([path, address]) => [path.replace(/^.*\//, ''), address]))
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(
    css
      .replaceAll(OTHER_FORMATS, '')
      .replaceAll(/url\(fonts\/([^)]+)\)/g, (_, file: string) => `url("${addresses.get(file) ?? ''}")`),
  )
  document.adoptedStyleSheets.push(sheet)
}
