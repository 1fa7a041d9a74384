import { Emitter } from '../emitter'
import type { UpdateEngine, UpdateEvents } from '../port'

const refusal = () => new Error('this copy was started without an update engine')

/** For a copy that was given no engine: it says so, and never claims to be up to date. */
export class NoUpdates extends Emitter<UpdateEvents> implements UpdateEngine {
  autoDownload = false
  installOnQuit = false
  readonly asksForPassword = false

  followConfiguration(): void {
    // There is nothing to configure, and the next check says so.
  }

  check(): Promise<never> {
    return Promise.reject(refusal())
  }

  download(): Promise<never> {
    return Promise.reject(refusal())
  }

  misfit(): Promise<never> {
    return Promise.reject(refusal())
  }

  accept(): never {
    throw refusal()
  }

  quitAndInstall(): Promise<never> {
    return Promise.reject(refusal())
  }
}
