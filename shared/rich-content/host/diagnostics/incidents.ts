import { readHostCapability } from '../store'

/** A value of a kind that the kind's component could not draw. */
export interface KindComponentIncident {
  readonly kind: string
  /** Such as "render_block_failed". */
  readonly errorType: string
  readonly message: string
  readonly platform?: string
  readonly role?: string
  readonly componentKey?: string | null
  readonly componentUpdatedAt?: string | null
  readonly stack?: string
  readonly data?: unknown
}

/** It never throws: the views that report count on it. */
export function reportKindComponentIncident(incident: KindComponentIncident): void {
  const report = readHostCapability('reportKindComponentIncident')
  if (report) {
    try {
      report(incident)
    } catch (thrown) {
      console.error("[rich-content] the host's reporter of kind component incidents threw", thrown)
    }
    return
  }
  const { errorType, kind, message } = incident
  console.warn(`[rich-content] kind component incident (${errorType}) for "${kind}": ${message}`)
}
