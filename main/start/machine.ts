import type { BuiltHost } from '../built'
import type { Echo } from '../errors'
import type { RunProgram } from '../launchers'
import { canMakeUserNamespace, type SandboxFacts } from '../sandbox'

/** What a start needs of the process, beyond the window layer and the environment. A test hands in its own. */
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
