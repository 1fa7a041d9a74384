import css from 'katex/dist/katex.min.css?raw'

const OTHER_FORMATS = /,url\([^)]*\.(?:woff|ttf)\) format\("[a-z]+"\)/g

/** The version that the styles belong to. */
export const FORMULA_VERSION: string = /katex-version:after\{content:"([^"]+)"/.exec(css)?.[1] ?? ''

/**
 * The library's style sheet with its fonts at these addresses, each under the path of its file. It names each font in
 * three formats; every engine that runs these pages reads the smallest, which is `woff2`.
 */
export function formulaStyles(fonts: Readonly<Record<string, string>>): string {
  const addresses = new Map(Object.entries(fonts).map(([path, address]) => [path.replace(/^.*\//, ''), address]))
  return css
    .replaceAll(OTHER_FORMATS, '')
    .replaceAll(/url\(fonts\/([^)]+)\)/g, (_, file: string) => `url("${addresses.get(file) ?? ''}")`)
}
