import { messageOf } from '@quendal/desktop-plumbing/message-of'
import type { App } from '@quendal/window-layer/port'
import type { RecordError } from '../errors'
import type { Machine } from './machine'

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
