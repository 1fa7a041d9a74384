import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { Plugin } from 'vite'
import { PROJECT_FOLDER } from '../project'
import { fontLicenses } from './document-fonts'

/** In a folder of built pages, the licences of all that they hold. */
export const PAGES_LICENSES_FILE = 'licenses.md'

const CITATIONS = join(PROJECT_FOLDER, 'shared/print/document/citations')

const GRAPH_LAYOUT = `elkjs, which arranges diagrams, is used here, unchanged, under the Eclipse Public License 2.0. Its source code is
available under the same terms at <https://github.com/kieler/elkjs>.`

/** What pages hold besides libraries, or hold of a library that asks for more than the text beside its code. */
const further = () => [
  { name: 'Citation processor', text: readFileSync(join(CITATIONS, 'citeproc-license.md'), 'utf8').trim() },
  { name: 'Graph layout', text: GRAPH_LAYOUT },
  { name: 'Citation styles', text: readFileSync(join(CITATIONS, 'styles/LICENSE.md'), 'utf8').trim() },
  ...fontLicenses(),
]

interface Library {
  readonly name: string
  readonly version: string
  /** As its makers write it, as in "MIT OR Apache-2.0". Empty where they name none. */
  readonly license: string
  readonly text: string
}

export const libraryHeading = ({ name, version, license }: Omit<Library, 'text'>) =>
  `## ${name} - ${version}${license && ` (${license})`}`

function libraryIn(folder: string): Library {
  const facts = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const file = readdirSync(folder).find((name) => /^(?:licen[cs]e|copying)/i.test(name))
  return {
    name: facts.name,
    version: facts.version,
    license: stringOrEmpty(facts.license),
    text: file ? readFileSync(join(folder, file), 'utf8').trim() : '',
  }
}

/** Lists the libraries of pages and of their workers. The bundler's own list leaves out what only workers load. */
export function pageLicenses() {
  const folders = new Set<string>()
  const plugin: Plugin = {
    name: 'page-licenses',
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        for (const module of file.type === 'chunk' ? file.moduleIds : []) {
          const folder = /^[^\0]*\/node_modules\/(?:@[^/]+\/)?[^/]+/.exec(module)?.[0]
          if (folder) folders.add(folder)
        }
      }
    },
  }
  return {
    plugin,
    write(outFolder: string): void {
      const libraries = new Map([...folders].map(libraryIn).map((each) => [libraryHeading(each), each.text]))
      const sections = [
        ...[...libraries].sort(([one], [other]) => (one < other ? -1 : 1)),
        ...further().map(({ name, text }) => [`## ${name}`, text]),
      ]
      const texts = sections.map(([heading, text]) => `\n${heading}\n${text && `\n${text}\n`}`)
      writeFileSync(join(outFolder, PAGES_LICENSES_FILE), `# Licenses\n${texts.join('')}`)
    },
  }
}
