import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, rename, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'

/** A short name for whatever a folder is made from: other ingredients, another folder. */
export const fingerprint = (ingredients: unknown) =>
  createHash('sha256').update(JSON.stringify(ingredients)).digest('hex').slice(0, 12)

/**
 * Fills `folder` unless it is there. Processes may race: each fills a draft of its own, and the first rename wins,
 * so nobody ever sees half a folder and no lock can be left behind.
 */
export async function makeFolderOnce(folder: string, fill: (draft: string) => Promise<void>): Promise<void> {
  if (existsSync(folder)) return
  await mkdir(dirname(folder), { recursive: true })
  const draft = await mkdtemp(join(dirname(folder), 'draft-'))
  try {
    await fill(draft)
    await rename(draft, folder)
  } catch (error) {
    if (!existsSync(folder)) throw error
  } finally {
    await rm(draft, { recursive: true, force: true })
  }
}
