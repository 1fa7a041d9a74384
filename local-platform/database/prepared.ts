import { readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { devDependencies } from '../../package.json'
import { LOCAL_FOLDER } from '../../tools/project'
import { hashPassword } from '../auth/passwords'
import {
  DEMO_APPS,
  DEMO_CONVERSATION,
  DEMO_KINDS,
  DEMO_ORGANIZATIONS,
  DEMO_PEOPLE,
  DEMO_PLAIN_KINDS,
  DEMO_PROJECT_COUNTS,
  DEMO_TABLES,
} from '../demo'
import { demoAppletRows } from '../demo/applets'
import { compiledPages, pageIngredients } from '../demo/pages'
import { fingerprint, makeFolderOnce } from '../made-once'
import { logoInAddress } from '../web/icons/drawings'
import { startEngine } from './engine'

const DUMPS = join(LOCAL_FOLDER, 'database-dumps')
const OUTDATED_AFTER_MS = 600_000

const SETUP = [
  // With ICU's root locale as the default, all text sorts as `localeCompare` sorts it, also text inside JSON.
  '--locale-provider=icu',
  '--icu-locale=und',
  // Every start copies the journal, whose files are this many megabytes long, and fills the buffers with zeros.
  '--wal-segsize=1',
  '--set=shared_buffers=16MB',
]

/** Nobody makes a further database from these two, and they are half of what each start would copy. */
const LEAVE_OUT_TEMPLATES = [
  'update pg_database set datistemplate = false',
  'drop database template0',
  'drop database template1',
]

const CONSTANTS = {
  organizations: Object.fromEntries(
    Object.entries(DEMO_ORGANIZATIONS).map(([key, one]) => [key, { ...one, logo: logoInAddress(one.slug) }]),
  ),
  apps: Object.values(DEMO_APPS),
  tables: DEMO_TABLES,
  projectCounts: DEMO_PROJECT_COUNTS,
  kinds: DEMO_KINDS,
  plainKinds: DEMO_PLAIN_KINDS,
  conversation: DEMO_CONVERSATION,
}

interface SqlFile {
  readonly name: string
  readonly text: string
}

/** Every file of `schema/`, then of `demo/`, in the order of their names. Adding a file is all it takes. */
async function sqlFiles(): Promise<SqlFile[]> {
  const files: SqlFile[] = []
  for (const folder of ['schema', 'demo']) {
    const names = await readdir(join(import.meta.dirname, folder), { recursive: true })
    for (const name of names.filter((name) => name.endsWith('.sql')).sort()) {
      files.push({ name: join(folder, name), text: await readFile(join(import.meta.dirname, folder, name), 'utf8') })
    }
  }
  return files
}

async function fill(files: readonly SqlFile[]): Promise<Blob> {
  const database = await startEngine({ initDbStartParams: SETUP })
  try {
    const people: Record<string, unknown> = {}
    for (const [key, { password, ...person }] of Object.entries(DEMO_PEOPLE)) {
      people[key] = { ...person, passwordHash: await hashPassword(password) }
    }
    const constants = { ...CONSTANTS, people, pages: await compiledPages(), applets: await demoAppletRows() }
    await database.query(`select set_config('demo.constants', $1, false)`, [JSON.stringify(constants)])
    for (const { name, text } of files) {
      await database.exec(text).catch((cause: Error) => {
        throw new Error(`${name}: ${cause.message}`, { cause })
      })
    }
    for (const statement of LEAVE_OUT_TEMPLATES) await database.exec(statement)
    return await database.dumpDataDir('none')
  } finally {
    await database.close()
  }
}

/** A young one may be about to be read by a platform that started before the SQL changed. */
async function removeOutdatedDumps(): Promise<void> {
  for (const name of await readdir(DUMPS)) {
    // Another start may have removed it meanwhile.
    const facts = await stat(join(DUMPS, name)).catch(() => undefined)
    if (facts && Date.now() - facts.mtimeMs > OUTDATED_AFTER_MS)
      await rm(join(DUMPS, name), { recursive: true, force: true })
  }
}

/** The filled database. Making it takes seconds, so it is made once for each `edition` of its ingredients. */
export async function preparedDatabase(): Promise<{ edition: string; dump(): Promise<Blob> }> {
  const files = await sqlFiles()
  const edition = fingerprint([
    devDependencies['@electric-sql/pglite'],
    SETUP,
    CONSTANTS,
    DEMO_PEOPLE,
    files,
    await pageIngredients(),
    await demoAppletRows(),
  ])
  return {
    edition,
    async dump() {
      await makeFolderOnce(join(DUMPS, edition), async (draft) => {
        await removeOutdatedDumps()
        await writeFile(join(draft, 'dump.tar'), await (await fill(files)).bytes())
      })
      return new Blob([await readFile(join(DUMPS, edition, 'dump.tar'))])
    },
  }
}
