import { createKitOpener } from '@quendal/kit/opener'
import type { SaveRequest } from '@quendal/rich-content/blocks/table-hooks'

/** Answers once the dialog is closed. */
export const saveToTableOpener = /* @__PURE__ */ createKitOpener<SaveRequest, undefined>(
  'quendal.applets.save-to-table',
  { hostHint: '<SaveToTableHost /> from renderer/built/content-host/save-to-table' },
)

const open = (source: SaveRequest) => void saveToTableOpener.open(source)

export const useOpenSaveToTable = () => open
