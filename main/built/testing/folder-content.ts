import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { filesUnder } from '../bundles'

/** The text of every file in the folder, by its path. */
export const contentOf = (folder: string) =>
  Object.fromEntries(filesUnder(folder).map((file) => [file, readFileSync(join(folder, file), 'utf8')]))
