import type { RecordFilter } from '@quendal/data/types'

/** Which records to show, and what they are called together. */
export interface RecordsToOpen {
  readonly tableId: string
  readonly filter?: RecordFilter | null
  readonly label: string
  readonly as?: 'list'
}

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    /** Shows the records behind a number. Without it, charts and tiles open nothing. */
    openRecords(records: RecordsToOpen): unknown
  }
}
