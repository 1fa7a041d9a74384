import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const NOBODY = 65_534

/** Only root can be somebody else. */
export const canBeAnotherAccount = process.getuid?.() === 0

/** Runs the script in Node as another account on this computer; returns what it prints. */
export async function asAnotherAccount(script: string): Promise<string> {
  const command = ['-e', `process.setuid(${NOBODY}); ${script}`]
  return (await promisify(execFile)(process.execPath, command, { encoding: 'utf8' })).stdout
}
