// Both ways begin their work before they return, since at a quit there is no later.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, closeSync, copyFileSync, fsyncSync, openSync, renameSync, rmSync, statSync } from 'node:fs'

const PKEXEC_DISMISSED = 126
const PKEXEC_NOT_ALLOWED = 127

/** Whatever happens on the way, `target` is the old file or the new one. */
export function replaceFile(target: string, download: string): void {
  // Beside the target, because a rename cannot come from another disk.
  const draft = `${target}.writing`
  const { mode } = statSync(target)
  try {
    copyFileSync(download, draft)
    const descriptor = openSync(draft, 'r')
    try {
      fsyncSync(descriptor)
    } finally {
      closeSync(descriptor)
    }
    chmodSync(draft, mode)
    renameSync(draft, target)
  } finally {
    rmSync(draft, { force: true })
  }
}

/** Asks the person for an administrator's password; false when they close that dialog. It outlives this process. */
export async function installDeb(download: string, env: NodeJS.ProcessEnv): Promise<boolean> {
  // pkexec ends with its parent, so a shell stays as that; the `exit` keeps it from giving up its place.
  const installer = spawn('/bin/sh', ['-c', 'pkexec dpkg -i "$1"; exit $?', 'sh', download], {
    env,
    detached: true,
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  const [status] = await once(installer, 'exit')
  if (status === 0 || status === PKEXEC_DISMISSED) return status === 0
  throw new Error(
    status === PKEXEC_NOT_ALLOWED
      ? "this computer gave no administrator's rights for it"
      : `the system's installer stopped with status ${status}`,
  )
}
