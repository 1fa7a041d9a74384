import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'
import { constants } from 'node:os'
import { join } from 'node:path'
import type { HostProcess } from '../core/host-link'
import type { ProcessEnd } from '../port'
import { PULSE } from '../wire/pulse'
import { type BegunHost as RunningHost, takeBegunHost } from './launcher/begun-host'
import type { StartWatch } from './launcher/start-watch'
import { tellOnScreen } from './tell-on-screen'

const INSTALL_COMMAND = 'sudo apt-get install gjs gir1.2-gtk-3.0 gir1.2-webkit2-4.1 gir1.2-secret-1'

const { SIGKILL, SIGTERM } = constants.signals
/** The status of a program that isn't there. */
const NOT_FOUND = 127

const PULSE_EVERY_MS = 5000
/** A host that leaves this many unanswered has frozen, and to the person at its windows that is as bad as a crash. */
const MOST_UNANSWERED = 3
/**
 * What one of them counts while the host waits for the disk, as for minutes where the computer has no memory left. It goes on after
 * that, and whoever ended it would take along all that is typed in its windows.
 */
const WHILE_IT_WAITS = 1 / 20

interface HostLaunch {
  readonly name: string
  readonly hostFolder: string
  /** The application's own, for boxes that belong to no window. */
  readonly icon: string
  readonly env: NodeJS.ProcessEnv
  report(problem: string): void
  readonly startWatch: StartWatch
  /** Asked when the process has failed: what keeps every page from being shown on this computer, or null. */
  whyNoPages(): string | null
}

function endOf(status: number | null, signal: number): ProcessEnd {
  if (signal === 0) return { reason: status === 0 ? 'clean-exit' : 'abnormal-exit', exitCode: status ?? 1 }
  return { reason: signal === SIGKILL || signal === SIGTERM ? 'killed' : 'crashed', exitCode: signal }
}

/**
 * GJS compiles functions that run often, and its compiled code holds on to the closures that it called last. Through them the pages
 * and the storage of closed apps would stay, with their processes.
 */
const COMPILES_NOTHING = { GJS_DISABLE_JIT: '1' }

/**
 * GJS looks for the engine's libraries in its working folder first. Where anybody else can write, as in `/tmp`, or where a
 * person saves what they are sent, as in their home, a stranger could have their own code run as this person.
 */
const WORKING_FOLDER = '/'

function startHost({ name, hostFolder, icon, env }: HostLaunch): RunningHost {
  // Detached, so that Ctrl+C reaches only us and the engine can still write its storage. It ends when the pipe does.
  const child = spawn('gjs', ['-m', join(hostFolder, 'host.js'), name, icon], {
    stdio: ['ignore', 'inherit', 'inherit', 'pipe'],
    env: { ...env, ...COMPILES_NOTHING },
    cwd: WORKING_FOLDER,
    detached: true,
  })
  return {
    id: child.pid,
    pipe: child.stdio[3] as Socket,
    kill: (signal) => void child.kill(signal),
    onEnd(ended) {
      child.once('error', () => ended(NOT_FOUND, 0))
      child.once('exit', (status, signal) => ended(status, signal === null ? 0 : constants.signals[signal]))
    },
  }
}

/** Returns what tells whether the process waits for the disk, or has done so for its own memory since that was last asked. */
function diskWatch(id: number | undefined): () => boolean {
  let timesReadBack = Number.POSITIVE_INFINITY
  return () => {
    try {
      // Its name comes first, in brackets, and may hold anything.
      const [state, ...fields] = readFileSync(`/proc/${id}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? []
      const before = timesReadBack
      timesReadBack = Number(fields[8])
      return state === 'D' || timesReadBack > before
    } catch {
      // Its end is told in another way.
      return false
    }
  }
}

/** Calls `receive` with each whole line of the text that it is given in pieces. */
function lineSplitter(receive: (line: string) => void): (piece: string) => void {
  let begun = ''
  // Not `readline`, which also ends a line at characters that JSON may hold as they are.
  return (piece) => {
    const lines = piece.split('\n')
    lines[0] = begun + lines[0]
    begun = lines.pop() ?? ''
    for (const line of lines) receive(line)
  }
}

export function launchHost(launch: HostLaunch): HostProcess {
  const { name, env, report, startWatch, whyNoPages } = launch
  const host = takeBegunHost(env) ?? startHost(launch)
  const { pipe } = host
  // The pipe breaks when the host dies, and that is told when its process exits.
  pipe.on('error', () => {})
  let heardFrom = false
  let unanswered = 0
  let pulse: NodeJS.Timeout | undefined
  const waitsForDisk = diskWatch(host.id)

  function feelPulse(): void {
    if (unanswered >= MOST_UNANSWERED) {
      report('the window process has stopped answering, and is ended')
      host.kill('SIGKILL')
    }
    unanswered += waitsForDisk() ? WHILE_IT_WAITS : 1
    pipe.write(`${PULSE}\n`)
  }

  return {
    write: (line) => void pipe.write(`${line}\n`),
    stop() {
      clearInterval(pulse)
      pipe.end()
      // It would stay on the screen for ever.
      if (unanswered > 1) host.kill('SIGKILL')
    },
    listen({ line, ended }) {
      function receive(text: string): void {
        if (text === PULSE) unanswered = 0
        else line(text)
      }
      function end(how: ProcessEnd): void {
        clearInterval(pulse)
        pipe.destroy()
        const hasFailed = how.reason !== 'killed' && how.reason !== 'clean-exit'
        const noPages = hasFailed ? whyNoPages() : null
        if (noPages !== null || (!heardFrom && how.reason !== 'killed')) {
          const why = noPages ?? `Its windows need a display and these system packages: ${INSTALL_COMMAND}`
          report(why)
          startWatch.seen()
          tellOnScreen(`${name} can’t start`, why, env)
        }
        // The next one would fail in the same way.
        ended(noPages === null ? how : { ...how, reason: 'launch-failed' })
      }
      pipe.setEncoding('utf8').on('data', lineSplitter(receive))
      pipe.once('data', () => {
        heardFrom = true
        pulse = setInterval(feelPulse, PULSE_EVERY_MS)
      })
      host.onEnd((status, signal) =>
        end(status === NOT_FOUND ? { reason: 'launch-failed', exitCode: NOT_FOUND } : endOf(status, signal)),
      )
    },
  }
}
