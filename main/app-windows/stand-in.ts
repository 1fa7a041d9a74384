import type { AppForm } from '../pointer'
import { blamesClock } from '../requests'

/** What takes an app's place while the platform does not describe it. All but the first two are kinds of problem. */
export type StandIn = 'signed-out' | 'offline' | 'missing' | 'denied' | 'clock' | 'failed'

export interface Refusal {
  /** The platform's status; null when it gave none. */
  readonly status: number | null
  readonly failed: string
  /** Whether the network is to blame, and not the platform. */
  readonly unreached: boolean
}

/** Whether the platform keeps the app from whoever asks, who may be nobody to it. */
export const hidesApp = (status: number | null) => status === 401 || status === 403 || status === 404

/**
 * `asSomebody`: whether the app was asked for with anybody's sign-in, the account's or the app's own. The platform hides
 * an app from all to whom it is not open, so what it says to a visitor is no word about the app.
 */
export function standInFor(form: AppForm, { status, failed, unreached }: Refusal, asSomebody: boolean): StandIn {
  if (status === null && blamesClock(failed)) return 'clock'
  if (unreached && form === 'built') return 'offline'
  if (!hidesApp(status)) return 'failed'
  if (!asSomebody) return 'signed-out'
  return status === 404 ? 'missing' : 'denied'
}
