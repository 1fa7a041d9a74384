const RELATIVE_IMPORT_SUFFIXES = [
  '',
  '.tsx',
  '.ts',
  '.jsx',
  '.js',
  '.json',
  '/index.tsx',
  '/index.ts',
  '/index.jsx',
  '/index.js',
]

export const isRelative = (path: string) => /^\.\.?\//.test(path)

/** Without `.` and `..`, and without a slash in front. */
function plainPath(path: string): string {
  const parts: string[] = []
  for (const part of path.split('/')) {
    if (part === '..') parts.pop()
    else if (part !== '' && part !== '.') parts.push(part)
  }
  return parts.join('/')
}

/** The file that a relative import means; nothing when there is none. */
export function resolveRelative(files: Iterable<string>, from: string, path: string): string | undefined {
  const byPlainPath = new Map(Array.from(files, (file) => [plainPath(file), file]))
  const wanted = plainPath(`${from}/../${path}`)
  return RELATIVE_IMPORT_SUFFIXES.map((suffix) => byPlainPath.get(wanted + suffix)).find((file) => file !== undefined)
}
