import { messageOf } from '@quendal/kit/message-of'
import type { App } from '@quendal/window-layer/port'
import type { BuiltHost } from '../built'
import type { Echo, RecordError } from '../errors'
import type { RunProgram } from '../launchers'
import { canMakeUserNamespace, type SandboxFacts } from './sandbox'

/** What a start needs of the process, beyond the window layer and the environment. A test brings its own. */
export interface Machine extends Pick<SandboxFacts, 'userId' | 'canMakeUserNamespace'> {
  /** Tells of "uncaughtException" and "unhandledRejection". */
  readonly process: Pick<NodeJS.EventEmitter, 'on'>
  readonly echo: Echo
  /** In place of the system's own launcher tools. */
  readonly runProgram?: RunProgram
  /** In place of the build's own settings, which the environment does not reach. */
  readonly built?: Pick<BuiltHost, 'pageKey' | 'auth'>
}

export const THIS_MACHINE: Machine = {
  process,
  echo: console.error,
  userId: process.getuid?.() ?? -1,
  canMakeUserNamespace,
}

/** What nothing else catches is recorded, and the process goes on. */
export function recordProcessErrors(process: Machine['process'], app: App, record: RecordError): void {
  const errorIn = (thrown: unknown) => (thrown instanceof Error ? thrown : undefined)
  process.on('uncaughtException', (thrown: unknown) => {
    record({ what: 'uncaught', message: messageOf(thrown), code: errorIn(thrown)?.name, stack: errorIn(thrown)?.stack })
  })
  process.on('unhandledRejection', (reason: unknown) => {
    record({ what: 'unhandled-rejection', message: messageOf(reason), stack: errorIn(reason)?.stack })
  })
  app.on('child-process-ended', ({ type, reason, exitCode }) => {
    if (reason !== 'clean-exit')
      record({ what: 'process-gone', message: `${type} stopped: ${reason}`, code: `${exitCode}` })
  })
}
