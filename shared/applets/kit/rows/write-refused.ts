import { fieldOf } from '@quendal/kit/unknown-value'
import type { AppletError } from '../../contract'

const NAME = 'AppletWriteRefused'

/** What a refused write of an applet throws. The person has been told by then. */
export class AppletWriteRefused extends Error {
  override readonly name = NAME
  readonly ok = false
  readonly announced = true
  readonly code: string
  readonly retryable: boolean

  constructor(
    readonly error: AppletError,
    /** The write and its source, such as `update(orders)`. */
    readonly where: string,
  ) {
    super(error.message)
    this.code = error.code
    this.retryable = error.retryable
  }
}

/** By its name, since the applet's code may hold a copy of this class of its own. */
const isAnnounced = (reason: unknown) => fieldOf(reason, 'name') === NAME && fieldOf(reason, 'announced') === true

/**
 * Keeps the console from reporting refused writes that an applet doesn't wait for: the person has been told of them.
 */
export function quietAnnouncedRefusals(page: Window & { __orvekAppletRefusalQuiet?: boolean } = window): void {
  if (page.__orvekAppletRefusalQuiet) return
  page.__orvekAppletRefusalQuiet = true
  page.addEventListener('unhandledrejection', (event) => {
    if (isAnnounced(event.reason)) event.preventDefault()
  })
}
