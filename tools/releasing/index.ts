// The command line of `tools/release`.
import { parseArgs } from 'node:util'
import { messageOf } from '@quendal/kit/message-of'
import { ensureKeys, RELEASE_KEYS_FOLDER, readKeys } from './keys'
import { releasePages } from './pages'
import { releaseUpdate } from './update'

const USAGE = `Usage:
  tools/release keys
      Makes the signing keys when there are none, and prints the public one.
  tools/release pages <folder> --version <name> --sequence <number> --to <feed folder>
      Publishes a folder of built pages.
  tools/release update <file> --version <x.y.z> --to <feed folder>
      Publishes a package that tools/package made, for the copies of that form to update to.
A feed folder lies in a copy of your release site on this computer, which you then upload.
Each takes --keys <folder>, for other keys than those in
${RELEASE_KEYS_FOLDER}.`

function needed(value: string | undefined): string {
  if (value === undefined) throw new Error(USAGE)
  return value
}

/** A folder, since whatever puts it on the web differs from publisher to publisher. */
function feedFolder(to: string | undefined): string {
  const folder = needed(to)
  if (!/^[a-z][a-z\d+.-]*:\/\//i.test(folder)) return folder
  throw new Error(`--to is a folder on this computer, which you then upload. This is an address: ${folder}`)
}

async function run(): Promise<string> {
  const text = { type: 'string' } as const
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: { version: text, sequence: text, to: text, keys: text },
  })
  const [command, source] = positionals
  const { keys = RELEASE_KEYS_FOLDER } = values
  switch (command) {
    case 'keys':
      return ensureKeys(keys).pageKey
    case 'pages': {
      const { version, sequence, size, files } = await releasePages({
        folder: needed(source),
        version: needed(values.version),
        sequence: Number(needed(values.sequence)),
        to: feedFolder(values.to),
        keys: readKeys(keys),
      })
      return `Released the pages ${version} (${sequence}): ${Object.keys(files).length} files in ${size} bytes.`
    }
    case 'update': {
      const { version, path, size } = await releaseUpdate({
        file: needed(source),
        version: needed(values.version),
        to: feedFolder(values.to),
        keys: readKeys(keys),
      })
      return `Released the update ${version}: ${path}, ${size} bytes.`
    }
    default:
      throw new Error(USAGE)
  }
}

try {
  console.log(await run())
} catch (failure) {
  console.error(messageOf(failure))
  process.exitCode = 1
}
