// The licences of all that a packaged copy holds. Most of them ask that their text goes along with it.
import { globSync, readFileSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { NATIVE_PACKAGE } from '../build/desktop'
import { libraryHeading, PAGES_LICENSES_FILE } from '../build/page-licenses'
import { licensesFile } from '../build/target'
import { PROJECT_FOLDER } from '../project'

/** Where a packaged copy has them. Those of its pages lie among the pages, which are also released by themselves. */
export const LICENSES_FILE = 'resources/licenses.md'
const PAGES_LICENSES = join('dist/renderer-built', PAGES_LICENSES_FILE)

/** Each as the makers of a library write it. They ask for no more than their text. */
const ALLOWED = new Set([
  '0BSD',
  'Apache-2.0',
  'BSD-2-Clause',
  'BSD-3-Clause',
  'ISC',
  'MIT',
  'MIT AND ISC AND BSD-3-Clause',
  '(MIT AND Zlib)',
  '(MPL-2.0 OR Apache-2.0)',
])

/** Libraries whose licence asks for more, with what is done for it. */
const ALLOWED_FOR: Readonly<Record<string, string>> = {
  // Both are used unchanged, under the first. Its text, and where the source is, stand among the pages' licences.
  citeproc: 'CPAL-1.0 OR AGPL-1.0',
  elkjs: 'EPL-2.0 OR GPL-3.0-or-later',
}

/** What a lawyer should read before it goes to anybody: a library's licence that nobody has allowed yet. */
export function checkLicenses(text: string): void {
  const refused = [...text.matchAll(/^## (\S+) - \d\S*(?: \((.+)\))?$/gm)].filter(
    ([, name = '', license = '']) => !ALLOWED.has(license) && ALLOWED_FOR[name] !== license,
  )
  if (refused.length === 0) return
  const named = refused.map(([, name, license = 'no licence']) => `  ${name}: ${license}`)
  throw new Error(`Read these licences, then allow them in tools/packaging/licenses.ts:\n${named.join('\n')}`)
}

function listed(file: string): [heading: string, text: string][] {
  const libraries: unknown = JSON.parse(readFileSync(file, 'utf8'))
  return (Array.isArray(libraries) ? libraries : []).filter(isRecord).map(({ name, version, identifier, text }) => [
    libraryHeading({
      name: stringOrEmpty(name),
      version: stringOrEmpty(version),
      license: stringOrEmpty(identifier),
    }),
    stringOrEmpty(text),
  ])
}

/** One text of what the builds in a copy's `dist` have listed. The lists themselves are taken away. */
export function collectLicenses(folder: string): string {
  const lists = globSync(`dist/*/${licensesFile('x').replace('x', '*')}`, { cwd: folder }).map((file) =>
    join(folder, file),
  )
  const pages = readFileSync(join(folder, PAGES_LICENSES), 'utf8')
  const sections = new Map([
    ['## Node.js', readFileSync(join(dirname(process.execPath), '../LICENSE'), 'utf8').trim()],
    [
      `## ${NATIVE_PACKAGE}`,
      readFileSync(join(PROJECT_FOLDER, 'node_modules', NATIVE_PACKAGE, 'LICENSE'), 'utf8').trim(),
    ],
    ...lists.flatMap(listed),
  ])
  for (const file of lists) rmSync(file)
  const own = [...sections].filter(([heading]) => !pages.includes(`\n${heading}\n`))
  const text = `# Licenses

Those of the application's pages are in ${PAGES_LICENSES}.
${own.map(([heading, license]) => `\n${heading}\n\n${license}\n`).join('')}`
  checkLicenses(pages)
  checkLicenses(text)
  return text
}
