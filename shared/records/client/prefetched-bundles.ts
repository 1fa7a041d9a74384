// A page may ask for its bundle before it has a client. The bundle waits here, and the first client that needs it
// takes it over.

import { onPersonChange } from '@quendal/auth/custody/person-change'
import { globalSlot } from '@quendal/kit/global-slot'
import { ageOf } from '@quendal/kit/time-since'
import type { StoreResponse } from '../doors'
import { onRecordsChanged, onRecordsReset, onTableChanged } from '../signals'

/** For how long a bundle may serve the reads of its page. */
export const BUNDLE_LIFE_MS = 10_000

export interface PrefetchedBundle {
  readonly response: Promise<StoreResponse>
  readonly askedAt: number
}

const prefetched = () =>
  globalSlot('quendal.records.prefetched-bundles', () => {
    const bundles = new Map<string, PrefetchedBundle>()
    for (const listen of [onRecordsReset, onRecordsChanged, onTableChanged, onPersonChange])
      listen(() => bundles.clear())
    return bundles
  })

export const tableBundleKey = (tableId: string, viewId?: string | null) => `table:${tableId}:${viewId ?? ''}`
export const recordBundleKey = (recordId: string) => `record:${recordId}`

export type PreparedRead = {
  readonly organizationId: string
  /** What `table_page_bundle` or `record_page_bundle` responds. */
  readonly answer: PromiseLike<StoreResponse>
} & ({ readonly tableId: string; readonly viewId?: string | null } | { readonly recordId: string })

/** Lets the first reads of that table or record be served from a bundle that was asked for ahead of them. */
export function primeRecordsRead(read: PreparedRead): void {
  const key = 'tableId' in read ? tableBundleKey(read.tableId, read.viewId) : recordBundleKey(read.recordId)
  // After a bundle that failed, the reads ask the store themselves.
  const response = Promise.resolve(read.answer).catch(() => ({ data: null }))
  prefetched().set(`${read.organizationId}|${key}`, { response, askedAt: Date.now() })
}

export function takePrefetchedBundle(organizationId: string, key: string): PrefetchedBundle | undefined {
  const bundle = prefetched().get(`${organizationId}|${key}`)
  prefetched().delete(`${organizationId}|${key}`)
  return bundle && ageOf(bundle.askedAt) < BUNDLE_LIFE_MS ? bundle : undefined
}
