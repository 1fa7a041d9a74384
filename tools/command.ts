import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { PROJECT_FOLDER } from './project'

interface Finished {
  readonly ok: boolean
  readonly output: string
}

/** Runs a command in the project's folder and keeps its output, so that commands side by side print one after another. */
export async function finished([command = '', ...args]: readonly string[]): Promise<Finished> {
  const child = spawn(command, args, { cwd: PROJECT_FOLDER, stdio: ['ignore', 'pipe', 'pipe'] })
  const pieces: Buffer[] = []
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (piece) => pieces.push(piece))
  const [status] = await once(child, 'close')
  return { ok: status === 0, output: Buffer.concat(pieces).toString() }
}

/** What a command printed, trimmed. One that fails throws with that. */
export async function outputOf(command: readonly string[]): Promise<string> {
  const { ok, output } = await finished(command)
  if (!ok) throw new Error(`${command[0]} failed: ${output.trim()}`)
  return output.trim()
}
