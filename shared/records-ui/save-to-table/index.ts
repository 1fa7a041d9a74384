// The dialog that saves rows as a table. An embedding opens it for the blocks of its rich content.
import { lazyWithRecovery } from '@quendal/kit/lazy'

export type { SaveToTableProps } from './save-to-table'

export const SaveToTable = lazyWithRecovery(async () => ({ default: (await import('./save-to-table')).SaveToTable }))
