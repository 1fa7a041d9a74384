import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { PROJECT_FOLDER } from '../project'

/** The default export of each `*.generator.ts` here: contents by path from the project's root. */
type Generator = () => Promise<Record<string, string | Uint8Array>>

/** Runs the generators whose name holds the word, and answers the files that differ from what is on disk. */
export async function outdatedFiles(word = ''): Promise<{ path: string; content: Buffer }[]> {
  const names = readdirSync(import.meta.dirname).filter((name) => name.endsWith('.generator.ts') && name.includes(word))
  if (names.length === 0) throw new Error(`No generator is called "${word}".`)
  const made = await Promise.all(
    names.map(async (name) => {
      const generator: { default: Generator } = await import(join(import.meta.dirname, name))
      return Object.entries(await generator.default())
    }),
  )
  return made
    .flat()
    .map(([path, content]) => ({ path, content: Buffer.from(content) }))
    .filter(({ path, content }) => {
      const file = join(PROJECT_FOLDER, path)
      return !existsSync(file) || !readFileSync(file).equals(content)
    })
}
