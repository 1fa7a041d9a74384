import { watch } from 'node:fs'
import { join } from 'node:path'
import { SOURCE_FOLDERS } from '../build/local-copy'
import { PROJECT_FOLDER } from '../project'

/** An editor that saves several files at once makes one change. */
const QUIET_MS = 150

/** Answers a function that waits for the next change of the source, or not at all when there was one since its last call. */
export function watchSource(): () => Promise<void> {
  let change = Promise.withResolvers<void>()
  let timer: NodeJS.Timeout | undefined
  for (const folder of SOURCE_FOLDERS) {
    watch(join(PROJECT_FOLDER, folder), { recursive: true }, () => {
      clearTimeout(timer)
      timer = setTimeout(() => change.resolve(), QUIET_MS)
    })
  }
  return async () => {
    await change.promise
    change = Promise.withResolvers()
  }
}
