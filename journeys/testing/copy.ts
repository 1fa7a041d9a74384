import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { withinTime } from '@quendal/kit/within-time'
import { descendantsOf, killProcess, processFile } from '@quendal/testing/desktop'
import { systemClock } from '@quendal/window-layer/port'
import { type AnswerOf, type ContentOf, Peer } from '@quendal/window-layer/wire/peer'
import type { Probe } from './probe'

/** A page whose process has just died never answers. */
const LOOK_MS = 5000

/**
 * A page process that dies before its first message takes the whole window process with it. Its further threads start
 * only after that message.
 */
const hasStarted = (id: number) => Number(/^Threads:\s*(\d+)/m.exec(processFile(id, 'status'))?.[1]) > 4

/** One run of the application, in a process of its own. */
export class Copy {
  /** Its exit status; null when a signal ended it. */
  readonly ended: Promise<number | null>
  readonly #process: ChildProcess
  readonly #probe: Peer<Probe, Record<never, never>>

  constructor(args: readonly string[], env: NodeJS.ProcessEnv, print: (output: string) => void) {
    const child = spawn(process.execPath, args, { env, stdio: ['ignore', 'pipe', 'pipe', 'ipc'] })
    this.#process = child
    // Sending fails only once the application has ended, which `ended` tells.
    this.#probe = new Peer((line) => child.send(line, () => {}), {}, print)
    child.on('message', (line) => this.#probe.receive(String(line)))
    for (const output of [child.stdout, child.stderr]) output?.setEncoding('utf8').on('data', print)
    this.ended = once(child, 'exit').then(([status]) => {
      this.#probe.end(new Error('the application has ended'))
      return status
    })
  }

  get id(): number {
    return Number(this.#process.pid)
  }

  ask<Name extends keyof Probe>(name: Name, content: ContentOf<Probe[Name]>): Promise<AnswerOf<Probe[Name]>> {
    return withinTime(systemClock, LOOK_MS, 'the application', () => this.#probe.ask(name, content))
  }

  /** Ends, without warning, those of its own processes whose command line matches. */
  kill(command: RegExp): void {
    for (const id of this.#processes(command)) killProcess(id)
  }

  /** They stay, and never answer again. */
  freeze(command: RegExp): void {
    for (const id of this.#processes(command)) process.kill(id, 'SIGSTOP')
  }

  #processes(command: RegExp): number[] {
    const found = descendantsOf(this.id).filter((one) => command.test(one.command) && hasStarted(one.id))
    if (found.length === 0) throw new Error(`the application has no process ${command}`)
    return found.map(({ id }) => id)
  }
}
