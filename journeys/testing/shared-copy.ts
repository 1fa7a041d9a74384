// Building a copy takes half a minute, and copies for journeys differ in two words only. So one is built for all of them,
// with stand-ins for these words.
import { cpSync, globSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { localTrust } from '@quendal/local-platform/certificates'
import { fingerprint, makeFolderOnce } from '@quendal/local-platform/made-once'
import { localSettings } from '@quendal/settings'
import { SOURCE_FOLDERS, stateOfSources } from '../../tools/build/local-copy'
import { LOCAL_FOLDER } from '../../tools/project'
import type { PagesRelease } from '../../tools/releasing/pages'

/** The pages that the copy is built with. The feed offers them too. */
export const FIRST_PAGES: PagesRelease = { version: 'first', sequence: 1 }

const ENTRY = join(import.meta.dirname, 'entry.ts')
const STAND_INS = { port: 59_999, pageKey: 'the-key-of-these-journeys' }
const COPIES = join(LOCAL_FOLDER, 'copies-for-journeys')

/** The copy with the stand-ins, as the sources are now. Those of earlier sources go. */
export async function sharedCopy(): Promise<string> {
  const settings = { ...localSettings(STAND_INS.port), localTrust: await localTrust(), pageKey: STAND_INS.pageKey }
  const name = fingerprint([settings, stateOfSources([...SOURCE_FOLDERS, 'journeys/testing'])])
  const folder = join(COPIES, name)
  await makeFolderOnce(folder, async (draft) => {
    for (const old of globSync('*/', { cwd: COPIES })) {
      // Another run may have finished this very copy in the meantime, and be reading it.
      if (!old.startsWith('draft-') && old !== name) rmSync(join(COPIES, old), { recursive: true, force: true })
    }
    // Loaded only now: the bundler takes seconds to load, and most journeys find the copy made.
    const { buildCopy } = await import('../../tools/build/copy')
    await buildCopy({ folder: draft, settings, pages: FIRST_PAGES, entry: ENTRY })
  })
  return folder
}

/** Puts a copy for the platform on this port into an empty folder. */
export async function copyFor(folder: string, { port, pageKey }: { port: number; pageKey: string }): Promise<void> {
  cpSync(await sharedCopy(), folder, { recursive: true, verbatimSymlinks: true })
  for (const file of globSync('dist/**/*.{js,html,json,css}', { cwd: folder })) {
    const path = join(folder, file)
    const text = readFileSync(path, 'utf8')
    const own = text.replaceAll(`:${STAND_INS.port}`, `:${port}`).replaceAll(STAND_INS.pageKey, pageKey)
    if (own !== text) writeFileSync(path, own)
  }
}
