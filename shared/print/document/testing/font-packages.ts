// The fonts of PDFs for tests in Node, straight from their packages.
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fontLoadersFrom } from '../fonts/font-loaders'

const require = createRequire(import.meta.url)

export const PACKAGE_FONTS = fontLoadersFrom(async (file) => {
  const [name, ...path] = file.split('/')
  return readFile(join(dirname(require.resolve(`@fontsource/${name}/package.json`)), ...path))
})
