import { createKitOpener } from '@quendal/kit/opener'
import type { SaveRequest } from '@quendal/rich-content/blocks/table-hooks'
import { useHomeOfSaves } from '@quendal/rich-content/contexts/home'
import { useCallback } from 'react'

export interface PlacedSaveRequest extends SaveRequest {
  /** Without one, the table is made or filled where the person works. */
  readonly organizationId?: string
}

/** Answers once the dialog is closed. */
export const saveToTableOpener = /* @__PURE__ */ createKitOpener<PlacedSaveRequest, undefined>(
  'quendal.applets.save-to-table',
  { hostHint: '<SaveToTableHost /> from renderer/built/content-host/save-to-table' },
)

/** The rows whose dialog is open, or waits for another one to close. */
const asked = new Set<unknown>()

export function useOpenSaveToTable(): (source: SaveRequest) => void {
  const organizationId = useHomeOfSaves()
  return useCallback(
    (source) => {
      const rows = source.grid?.rows ?? source.value ?? source.content
      // A dialog of many rows takes a moment, and whoever presses again meanwhile would have to close it as often.
      if (asked.has(rows)) return
      asked.add(rows)
      void saveToTableOpener.open({ ...source, organizationId }).finally(() => asked.delete(rows))
    },
    [organizationId],
  )
}
