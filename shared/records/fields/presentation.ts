// To show a date, one must know in which time zone its organization's days begin. The stored field does not say so.

import { holdsMoments, type TableField } from '@quendal/data/types'
import { globalSlot } from '@quendal/kit/global-slot'
import { businessZoneOf } from '../date-windows/business-zones'

const state = () =>
  globalSlot('quendal.records.field-presentations', () => ({
    zones: new Map<string, string>(),
    version: 0,
    listeners: new Set<() => void>(),
  }))

/** Rises when `presentFields` would return something else than before. Made for `useSyncExternalStore`. */
export const fieldPresentationVersion = {
  subscribe(listener: () => void): () => void {
    state().listeners.add(listener)
    return () => void state().listeners.delete(listener)
  },
  snapshot: () => state().version,
}

/** Reads the zones of these organizations. It never fails: without a zone, fields are shown as they are stored. */
export async function readyFieldPresentations(organizationIds: readonly string[]): Promise<void> {
  async function ready(id: string): Promise<void> {
    const zone = await businessZoneOf(id)
    if (!zone || state().zones.get(id) === zone) return
    state().zones.set(id, zone)
    state().version++
    for (const listener of [...state().listeners]) listener()
  }
  await Promise.all(organizationIds.map(ready))
}

function presented(field: TableField): TableField {
  const { display_format: look, organization_id = '' } = field
  const businessZone = state().zones.get(organization_id)
  if (!businessZone || !holdsMoments(field) || look?.options?.businessZone) return field
  return { ...field, display_format: { id: 'datetime', ...look, options: { ...look?.options, businessZone } } }
}

/** The fields with their time zones. It returns the very same list when nothing changes, so that nothing is redrawn. */
export function presentFields(_tableId: string, fields: readonly TableField[]): readonly TableField[] {
  const shown = fields.map(presented)
  return shown.every((field, index) => field === fields[index]) ? fields : shown
}
