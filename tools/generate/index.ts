// Writes the generated files: `npm run generate [name]`. With --check it only names those that are out of date.
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { parseArgs } from 'node:util'
import { PROJECT_FOLDER } from '../project'
import { outdatedFiles } from './generated-files'

const { values, positionals } = parseArgs({ options: { check: { type: 'boolean' } }, allowPositionals: true })

for (const { path, content } of await outdatedFiles(positionals[0])) {
  if (values.check) {
    console.error(`${path} is out of date: run \`npm run generate\`.`)
    process.exitCode = 1
    continue
  }
  const file = join(PROJECT_FOLDER, path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, content)
  console.log(`wrote ${path}`)
}
