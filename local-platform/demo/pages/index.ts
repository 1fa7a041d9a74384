// Pages that companies have made themselves, each a page file with its style sheet beside it.
import { readdir, readFile } from 'node:fs/promises'
import { join, parse } from 'node:path'
import { PROJECT_FOLDER } from '../../../tools/project'
import * as autumn from './northwind/autumn'

const COMPILER = join(PROJECT_FOLDER, 'tools/build/page-files')

/** The texts of all files in the folder, by their paths. */
async function textsIn(folder: string): Promise<ReadonlyMap<string, string>> {
  const names = (await readdir(folder, { recursive: true })).filter((name) => /\.(tsx?|css)$/.test(name)).sort()
  return new Map(
    await Promise.all(names.map(async (name) => [name, await readFile(join(folder, name), 'utf8')] as const)),
  )
}

/** Whatever the pages are made from, their compiler included. */
export const pageIngredients = async () => [...(await textsIn(import.meta.dirname)), ...(await textsIn(COMPILER))]

interface DemoPage {
  readonly organization: string
  /** As the platform stores it when the page is published. */
  readonly compiled: unknown
  readonly css: string | null
}

/** By the names of their files. */
export async function compiledPages(): Promise<Readonly<Record<string, DemoPage>>> {
  // The compiler brings a parser, which a platform with a prepared database does without.
  const { compilePageFile } = await import('../../../tools/build/page-files/compile')
  const texts = await textsIn(import.meta.dirname)
  const pages = [...texts].flatMap(([path, source]): [string, DemoPage][] => {
    const { dir, name, ext } = parse(path)
    if (ext !== '.tsx') return []
    const compiled = compilePageFile(join(import.meta.dirname, path), source)
    return [[name, { organization: dir, compiled, css: texts.get(join(dir, `${name}.css`)) ?? null }]]
  })
  const byName = Object.fromEntries(pages)
  const { makers } = byName
  return { ...byName, autumn: htmlPage(autumn), ...(makers && { makers: { ...makers, css: autumn.css } }) }
}

const htmlPage = ({ html, css }: typeof autumn): DemoPage => ({
  organization: 'northwind',
  compiled: {
    v: 1,
    kind: 'html',
    mode: 'inline',
    shell: 'company',
    html,
    metadata: {},
    forms: 1,
    why: 'It is one section of plain HTML.',
  },
  css,
})
