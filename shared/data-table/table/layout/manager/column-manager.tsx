import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import type { ColumnManagerProps } from './column-manager-dialog'

/** Shows, hides and orders the columns of a table. It loads when it is first opened. */
export const ColumnManager = /* @__PURE__ */ deferredDialog(
  'ColumnManager',
  async () => (await import('./column-manager-dialog')).ColumnManagerDialog,
  ({ open }: ColumnManagerProps) => open,
)
