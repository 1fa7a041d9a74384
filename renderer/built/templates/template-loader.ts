import type { Stored } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { newestTemplateKey, type PageFile, templatePageFile } from '../site-model/templates'

const INDEX = 'index.json'

interface TemplateIndex {
  /** The name of each template's file. */
  readonly files: Stored
  /** The next newer key of each old one. */
  readonly lineage: Stored
}

export interface TemplateLoader {
  /** The platform's own page for this key; one without content when there is none. */
  row(key: string): Promise<PageFile>
  /** Finds the newest form of a template that is there. */
  follower(): Promise<(key: string) => string>
  keys(): Promise<string[]>
}

/** Reads the platform's standard pages, which lie beside the page itself: the index and each of them once. */
export function createTemplateLoader(
  /** The address of the page's folder, with its last slash. */
  base: string,
  fetchFile: (address: string) => Promise<Response> = (address) => fetch(address),
): TemplateLoader {
  let index: Promise<TemplateIndex> | undefined
  const rows = new Map<string, Promise<Stored>>()

  async function read(name: string): Promise<unknown> {
    const response = await fetchFile(new URL(`templates/${name}`, base).href)
    if (response.ok) return response.json()
    throw new Error(`The page's platform file templates/${name} could not be read (${response.status}).`)
  }

  async function readIndex(): Promise<TemplateIndex> {
    const answer = await read(INDEX)
    const { files, lineage } = isRecord(answer) ? answer : {}
    const refused = `The page's platform files list (templates/${INDEX})`
    if (!isRecord(files)) throw new Error(`${refused} names no files.`)
    if (!isRecord(lineage)) throw new Error(`${refused} carries no template lineage.`)
    return { files, lineage }
  }

  async function readRow(key: string, name: string): Promise<Stored> {
    const row = await read(name)
    if (isRecord(row) && row.key === key) return row
    throw new Error(`The page's platform file ${name} is not the template ${key}.`)
  }

  function theIndex(): Promise<TemplateIndex> {
    index ??= readIndex().catch((failure: unknown) => {
      // The next one who asks tries again.
      index = undefined
      throw failure
    })
    return index
  }

  function theRow(key: string, name: string): Promise<Stored> {
    const row =
      rows.get(key) ??
      readRow(key, name).catch((failure: unknown) => {
        rows.delete(key)
        throw failure
      })
    rows.set(key, row)
    return row
  }

  return {
    async row(key) {
      const name = ownValue((await theIndex()).files, key)
      return templatePageFile(key, typeof name === 'string' ? await theRow(key, name) : undefined)
    },
    async follower() {
      const { files, lineage } = await theIndex()
      return (key) => newestTemplateKey(key, lineage, (each) => Object.hasOwn(files, each))
    },
    async keys() {
      return Object.keys((await theIndex()).files)
    },
  }
}
