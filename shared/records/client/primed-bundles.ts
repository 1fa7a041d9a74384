// A page may ask for a bundle before it has a client. The first client that needs that bundle takes it from here.
import { globalSlot } from '@quendal/kit/global-slot'
import type { StoreAnswer } from '../doors'
import { onRecordsChanged, onRecordsReset, onTableChanged } from '../signals'

/** How long what a bundle answered may stand in for a read. */
export const HELD_MS = 10_000

export interface PrimedBundle {
  readonly answer: Promise<StoreAnswer>
  readonly at: number
}

const primed = () =>
  globalSlot('quendal.records.primed-bundles', () => {
    const bundles = new Map<string, PrimedBundle>()
    for (const listen of [onRecordsReset, onRecordsChanged, onTableChanged]) listen(() => bundles.clear())
    return bundles
  })

export const tableBundleKey = (tableId: string, viewId?: string | null) => `table:${tableId}:${viewId ?? ''}`
export const recordBundleKey = (recordId: string) => `record:${recordId}`

export type PreparedRead = {
  readonly organizationId: string
  /** Of `table_page_bundle` or `record_page_bundle`. */
  readonly answer: PromiseLike<StoreAnswer>
} & ({ readonly tableId: string; readonly viewId?: string | null } | { readonly recordId: string })

/** Lets the first reads of that table or record answer from a bundle that was asked ahead. */
export function primeRecordsRead(read: PreparedRead): void {
  const key = 'tableId' in read ? tableBundleKey(read.tableId, read.viewId) : recordBundleKey(read.recordId)
  // A bundle that failed leaves the reads to call their doors.
  const answer = Promise.resolve(read.answer).catch(() => ({ data: null }))
  primed().set(`${read.organizationId}|${key}`, { answer, at: Date.now() })
}

export function takePrimedBundle(organizationId: string, key: string): PrimedBundle | undefined {
  const bundle = primed().get(`${organizationId}|${key}`)
  primed().delete(`${organizationId}|${key}`)
  return bundle && Date.now() - bundle.at < HELD_MS ? bundle : undefined
}
