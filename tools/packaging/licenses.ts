// The licences of all that a packaged copy holds. Most of them ask that their text goes along with it.
import { globSync, readFileSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { PAGES_LICENSES_FILE } from '../build/built-pages'
import { NATIVE_PACKAGE } from '../build/desktop'
import { licensesFile } from '../build/target'
import { PROJECT_FOLDER } from '../project'

/** Where a packaged copy has them. */
export const LICENSES_FILE = 'resources/licenses.md'

const heading = (name: string) => `\n## ${name}\n`

function listed(file: string): [heading: string, text: string][] {
  const libraries: unknown = JSON.parse(readFileSync(file, 'utf8'))
  return (Array.isArray(libraries) ? libraries : [])
    .filter(isRecord)
    .map(({ name, version, identifier, text }) => [
      heading(`${name} - ${version}${identifier ? ` (${identifier})` : ''}`),
      stringOrEmpty(text),
    ])
}

/** One text of what the builds in a copy's `dist` have listed. The lists themselves are taken away. */
export function collectLicenses(folder: string): string {
  const lists = globSync(`dist/*/${licensesFile('x').replace('x', '*')}`, { cwd: folder }).map((file) =>
    join(folder, file),
  )
  const pages = readFileSync(join(folder, 'dist/renderer-built', PAGES_LICENSES_FILE), 'utf8')
  const further = new Map([
    [heading('Node.js'), readFileSync(join(dirname(process.execPath), '../LICENSE'), 'utf8').trim()],
    [
      heading(NATIVE_PACKAGE),
      readFileSync(join(PROJECT_FOLDER, 'node_modules', NATIVE_PACKAGE, 'LICENSE'), 'utf8').trim(),
    ],
    ...lists.flatMap(listed),
  ])
  for (const file of lists) rmSync(file)
  const missing = [...further].filter(([name]) => !pages.includes(name))
  return pages + missing.map(([name, text]) => `${name}\n${text}\n`).join('')
}
