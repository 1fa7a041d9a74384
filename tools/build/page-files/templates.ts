import { createHash } from 'node:crypto'
import { globSync, mkdirSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { TEMPLATE_LINEAGE } from '../../../renderer/built/templates/lineage.ts'
import { PROJECT_FOLDER } from '../../project.ts'
import { compilePageFile } from './compile.ts'

const TEMPLATES_FOLDER = join(PROJECT_FOLDER, 'renderer/built/templates')

const HASH_LENGTH = 16

/** Writes the platform's standard pages into `templates/` of a built page, with the index by which the page finds them. */
export function writeTemplates(pageFolder: string): void {
  const folder = join(pageFolder, 'templates')
  mkdirSync(folder, { recursive: true })
  const files: Record<string, string> = {}
  for (const file of globSync('*.tsx', { cwd: TEMPLATES_FOLDER }).sort()) {
    const key = basename(file, '.tsx')
    const compiled = compilePageFile(join(TEMPLATES_FOLDER, file))
    const version = createHash('sha256').update(JSON.stringify(compiled)).digest('hex').slice(0, HASH_LENGTH)
    files[key] = `${key}.${version}.json`
    writeFileSync(join(folder, files[key]), JSON.stringify({ key, version, compiled }))
  }
  writeFileSync(join(folder, 'index.json'), JSON.stringify({ files, lineage: TEMPLATE_LINEAGE }))
}
