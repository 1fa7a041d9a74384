import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import type { Socket } from 'node:net'
import { constants } from 'node:os'
import { join } from 'node:path'
import type { HostProcess } from '../core/host-link'
import type { ProcessEnd } from '../port'
import { PULSE } from '../wire/pulse'
import { tellOnScreen } from './tell-on-screen'

const INSTALL_COMMAND = 'sudo apt-get install gjs gir1.2-gtk-3.0 gir1.2-webkit2-4.1 gir1.2-secret-1'

const PULSE_EVERY_MS = 5000
/** A host that leaves this many unanswered has frozen, and to the person at its windows that is as bad as a crash. */
const MOST_UNANSWERED = 3

export interface HostLaunch {
  readonly name: string
  readonly hostFolder: string
  /** The application's own, for boxes that belong to no window. */
  readonly icon: string
  readonly env: NodeJS.ProcessEnv
  report(problem: string): void
}

function endOf(status: number | null, signal: NodeJS.Signals | null): ProcessEnd {
  if (signal === null) return { reason: status === 0 ? 'clean-exit' : 'abnormal-exit', exitCode: status ?? 1 }
  return { reason: ['SIGKILL', 'SIGTERM'].includes(signal) ? 'killed' : 'crashed', exitCode: constants.signals[signal] }
}

function environmentFor(env: NodeJS.ProcessEnv): NodeJS.ProcessEnv {
  const hasBus = env.DBUS_SESSION_BUS_ADDRESS || (env.XDG_RUNTIME_DIR && existsSync(join(env.XDG_RUNTIME_DIR, 'bus')))
  return {
    // With no graphics card the engine would paint through a software GL driver, in which pages now and then crash.
    ...(!existsSync('/dev/dri') && { WEBKIT_SKIA_ENABLE_CPU_RENDERING: '1' }),
    ...env,
    // GLib would start a session bus of its own, which offers nothing and outlives us.
    ...(!hasBus && { DBUS_SESSION_BUS_ADDRESS: 'disabled:' }),
    // Where no screen reader can be reached, each page process would warn of that.
    ...((!hasBus || env.NO_AT_BRIDGE === '1') && { WEBKIT_A11Y_BUS_ADDRESS: '' }),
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

export function launchHost({ name, hostFolder, icon, env, report }: HostLaunch): HostProcess {
  // Detached, so that Ctrl+C reaches only us and the engine can still write its storage. It ends when the pipe does.
  const child = spawn('gjs', ['-m', join(hostFolder, 'host.js'), name, icon], {
    stdio: ['ignore', 'inherit', 'inherit', 'pipe'],
    env: environmentFor(env),
    detached: true,
  })
  const pipe = child.stdio[3] as Socket
  // The pipe breaks when the host dies, and that is told when its process exits.
  pipe.on('error', () => {})
  let heardFrom = false
  let unanswered = 0
  let pulse: NodeJS.Timeout | undefined

  function feelPulse(): void {
    if (unanswered === MOST_UNANSWERED) {
      report('the window process has stopped answering, and is ended')
      child.kill('SIGKILL')
    }
    unanswered++
    pipe.write(`${PULSE}\n`)
  }

  return {
    write: (line) => void pipe.write(`${line}\n`),
    stop() {
      clearInterval(pulse)
      pipe.end()
      // It would stay on the screen for ever.
      if (unanswered > 1) child.kill('SIGKILL')
    },
    listen({ line, ended }) {
      function receive(text: string): void {
        if (text === PULSE) unanswered = 0
        else line(text)
      }
      function end(how: ProcessEnd): void {
        clearInterval(pulse)
        pipe.destroy()
        if (!heardFrom && how.reason !== 'killed') {
          const needs = `windows need a display and these system packages: ${INSTALL_COMMAND}`
          report(needs)
          tellOnScreen(`${name} can’t start`, `Its ${needs}`, env)
        }
        ended(how)
      }
      pipe.setEncoding('utf8').on('data', lineSplitter(receive))
      pipe.once('data', () => {
        heardFrom = true
        pulse = setInterval(feelPulse, PULSE_EVERY_MS)
      })
      child.once('error', () => end({ reason: 'launch-failed', exitCode: 127 }))
      child.once('exit', (status, signal) => end(endOf(status, signal)))
    },
  }
}
