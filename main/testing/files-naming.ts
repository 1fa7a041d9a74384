import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'

/** The files and folders under this one that have the word in their name or their content. */
export function filesNaming(folder: string, word: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((path) => {
    const file = join(folder, path)
    const content = statSync(file).isFile() ? readFileSync(file) : Buffer.of()
    // The engine writes a page's storage in UTF-16.
    return path.includes(word) || content.includes(word) || content.includes(word, 0, 'utf16le')
  })
}
