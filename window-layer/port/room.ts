import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** The codes of what fails on a full disk. */
export const NO_ROOM: readonly string[] = ['ENOSPC', 'EDQUOT']

/** The engine needs some room beside the words themselves. */
const TRIAL_BYTES = 2 ** 16

/** Throws where the folder's disk would not take what somebody writes in a page either. */
export function tryToWrite(folder: string): void {
  const file = join(folder, 'trial.tmp')
  try {
    writeFileSync(file, Buffer.alloc(TRIAL_BYTES))
  } finally {
    rmSync(file, { force: true })
  }
}
