import { parseAddress } from '../places'
import type { InstalledEntry } from '../store'

/** The second line of a row whose company is not known. */
export function stripAddress({ pointer, answer }: InstalledEntry): string {
  return parseAddress((pointer?.kind === 'site' ? pointer.origin : answer?.start) ?? '')?.host ?? ''
}
