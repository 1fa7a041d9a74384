// What a field needs for being shown and cannot say itself: the time zone of its organization's days.

import type { TableField } from '@quendal/data/types'
import { globalSlot } from '@quendal/kit/global-slot'
import { businessZoneOf } from '../date-windows/business-zones'

const state = () =>
  globalSlot('quendal.records.field-presentations', () => ({
    zones: new Map<string, string>(),
    version: 0,
    listeners: new Set<() => void>(),
  }))

/** Rises whenever `presentFields` would answer differently. Made for `useSyncExternalStore`. */
export const fieldPresentationVersion = {
  subscribe(listener: () => void): () => void {
    state().listeners.add(listener)
    return () => void state().listeners.delete(listener)
  },
  snapshot: () => state().version,
}

/** Reads what the fields of these organizations need. It never fails: they are then shown as they are stored. */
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
  const { config, format, display_format: look, organization_id = '' } = field
  const businessZone = state().zones.get(organization_id)
  if (!businessZone || (config?.kind ?? format) !== 'datetime' || look?.options?.businessZone) return field
  return { ...field, display_format: { id: 'datetime', ...look, options: { ...look?.options, businessZone } } }
}

/** The fields as they are shown. The very same list when that changes nothing, so that nothing is drawn again. */
export function presentFields(_tableId: string, fields: readonly TableField[]): readonly TableField[] {
  const shown = fields.map(presented)
  return shown.every((field, index) => field === fields[index]) ? fields : shown
}
