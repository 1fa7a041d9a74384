import { globalSlot } from '@quendal/kit/global-slot'
import type { AppletChannel, AppletError } from '../../contract'

const reported = () => globalSlot('quendal.applets.reported-errors', () => new WeakSet<object>())

/** Tells the host of an error that several parts may show. `source` is what they have in common: the error itself, or what it was made of. */
export function reportOnce(channel: AppletChannel, source: object, error: AppletError, where: string): void {
  if (reported().has(source)) return
  reported().add(source)
  channel.reportError({ ...error, where })
}
