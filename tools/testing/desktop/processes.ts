import type { ChildProcess } from 'node:child_process'
import { EventEmitter, once } from 'node:events'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'
import { shellQuoted } from '@quendal/kit/shell-quoted'
import { spawnDependent } from '../spawn-dependent'

interface RunningProcess {
  readonly id: number
  readonly parent: number
  readonly command: string
}

/** Empty for a process that ended meanwhile, or belongs to somebody else. */
export function processFile(id: number, name: string): string {
  try {
    return readFileSync(`/proc/${id}/${name}`, 'utf8')
  } catch {
    // Processes come and go while they are being listed.
    return ''
  }
}

/** All of them, or those whose id matches. */
export function runningProcesses(matches: (id: number) => boolean = () => true): RunningProcess[] {
  return readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map(Number)
    .filter(matches)
    .map((id) => ({
      id,
      parent: Number(/^PPid:\s*(\d+)/m.exec(processFile(id, 'status'))?.[1]),
      command: processFile(id, 'cmdline').replaceAll('\0', ' '),
    }))
    .filter(({ command }) => command !== '')
}

export function descendantsOf(id: number, all = runningProcesses()): RunningProcess[] {
  return all.filter(({ parent }) => parent === id).flatMap((child) => [child, ...descendantsOf(child.id, all)])
}

/** A process's share of the memory in use: what several share counts in part. */
export const megabytesOf = (id: number) =>
  Number(/^Pss:\s*(\d+)/m.exec(processFile(id, 'smaps_rollup'))?.[1] ?? 0) / 1024

export function killProcess(id: number): void {
  try {
    process.kill(id, 'SIGKILL')
  } catch {
    // It ended by itself meanwhile.
  }
}

/**
 * Starts programs from a small shell of its own. Node copies the memory map of its whole process for each one that it
 * starts, which costs a test several times as much as the program itself.
 */
export class ProgramStarter {
  readonly #shell: ChildProcess
  /** Each program's end, by its number, with its status. */
  readonly #ends = new EventEmitter()
  readonly #folder: string
  #started = 0

  constructor(env: NodeJS.ProcessEnv) {
    this.#folder = env.XDG_RUNTIME_DIR ?? tmpdir()
    this.#shell = spawnDependent('sh', [], { env, stdio: ['pipe', 'pipe', 'ignore'] })
    // After the desktop's end nothing runs there any more: whoever still waits hears that, and nobody else.
    this.#ends.on('error', () => {})
    this.#shell.stdin?.on('error', () => {})
    this.#shell.on('exit', this.#fail)
    createInterface(this.#shell.stdout as Readable).on('line', (line) => {
      const [number = '', status] = line.split(' ')
      this.#ends.emit(number, Number(status))
    })
  }

  readonly #fail = () => this.#ends.emit('error', new Error('the desktop has ended'))

  /** Answers the program's output, once it has ended well. */
  async run(program: string, ...args: readonly (string | number)[]): Promise<Buffer> {
    const number = String(++this.#started)
    const output = join(this.#folder, `output-${number}`)
    const errors = join(this.#folder, `errors-${number}`)
    const command = [program, ...args].map((word) => shellQuoted(String(word))).join(' ')
    const line = `{ ${command} >${shellQuoted(output)} 2>${shellQuoted(errors)}; echo ${number} $?; } &\n`
    this.#shell.stdin?.write(line, (error) => error && this.#fail())
    const [status] = await once(this.#ends, number)
    try {
      if (status !== 0) throw new Error(`${command} ended with ${status}: ${readFileSync(errors, 'utf8')}`)
      return readFileSync(output)
    } finally {
      for (const file of [output, errors]) rmSync(file, { force: true })
    }
  }
}
