// A page bundle is one call that brings what the first reads of a table's or a record's page will ask for. The client
// keeps its parts here until those reads come: each part serves one read.

import { onPersonChange } from '@quendal/auth/custody/person-change'
import { recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { KERNEL_TABLE_IDS } from '@quendal/data/types'
import { nap } from '@quendal/kit/nap'
import { ageOf } from '@quendal/kit/time-since'
import { fieldOf } from '@quendal/kit/unknown-value'
import { callKeyOf } from '../doors/cached-table-facts'
import type { BundledPart } from '../doors/caller'
import { type DoorArguments, type RecordsDataSource, responseOf } from '../doors/data-source'
import { onRecordsChanged, onTableChanged } from '../signals'
import {
  BUNDLE_LIFE_MS,
  type PrefetchedBundle,
  recordBundleKey,
  tableBundleKey,
  takePrefetchedBundle,
} from './prefetched-bundles'

const RECORD_DOORS = ['read_record', 'record_row_controls', 'record_history', 'comment_thread', 'computed_provenance']
const TABLE_DOORS = [
  'applicable_fields',
  'views',
  'view_look_read',
  'table_decorations',
  'row_actions',
  'reverse_columns',
  'record_change_actions',
  'grid_layout',
  'io_imports',
]

interface BundleHost {
  readonly dataSource: RecordsDataSource
  readonly schema: string
  readonly organizationId: string
  doorReady(door: string): boolean
}

interface Bundle {
  readonly askedAt: number
  /** By call key. Never rejects: a bundle that failed has no parts. */
  readonly parts: Promise<Map<string, unknown>>
}

const singleOf = (ids: unknown) => (Array.isArray(ids) && ids.length === 1 ? textOr(ids[0], undefined) : undefined)

const levelSubjectOf = (door: string, args: DoorArguments) =>
  door === 'my_levels' && args.p_type === 'record' ? singleOf(args.p_ids) : undefined

function recordIdOf(door: string, args: DoorArguments): string | undefined {
  if (RECORD_DOORS.includes(door)) return textOr(args.p_record_id, undefined)
  return door === 'record_headers' ? singleOf(args.p_ids) : levelSubjectOf(door, args)
}

const isFresh = ({ askedAt }: Bundle) => ageOf(askedAt) < BUNDLE_LIFE_MS

/** The reference is weak, so that listening to the page keeps no client alive. */
function dropOnNews(reference: WeakRef<PageBundles>): void {
  const whileAlive = (drop: (bundles: PageBundles) => void) => {
    const bundles = reference.deref()
    if (bundles) drop(bundles)
    else for (const stop of stops) stop()
  }
  const stops = [
    onRecordsChanged((id) => whileAlive((bundles) => bundles.dropRecord(id))),
    onTableChanged((id) => whileAlive((bundles) => bundles.dropTable(id))),
    onPersonChange(() => whileAlive((bundles) => bundles.dropTable(undefined))),
  ]
}

export class PageBundles {
  readonly #tables = new Map<string, Bundle>()
  readonly #records = new Map<string, Bundle>()
  #kernelId: string | undefined
  #isListening = false

  constructor(private readonly host: BundleHost) {}

  /** The part that a bundle has brought for this read. The first reads of a page ask for their bundle here. */
  async partFor(door: string, args: DoorArguments): Promise<BundledPart> {
    const { dataSource, doorReady } = this.host
    if (!dataSource.opensInOneCall) return undefined
    const recordId = doorReady('record_page_bundle') && recordIdOf(door, args)
    if (recordId) {
      const isRecordDoor = RECORD_DOORS.includes(door)
      if (isRecordDoor) this.#askRecord(recordId)
      const part = await this.#take(this.#records, recordId, callKeyOf(door, args))
      if (part || isRecordDoor) return part
    }
    if (!doorReady('table_page_bundle')) return undefined
    if (door === 'table_kernel_id') return this.#learnedKernelId()
    const tableId = this.#tableIdOf(door, args)
    if (!tableId) return undefined
    this.#askTable(tableId, door === 'grid_layout' ? textOr(args.p_view_id, null) : null, TABLE_DOORS.includes(door))
    return this.#take(this.#tables, tableId, callKeyOf(door, args))
  }

  /** Without an id, every table. Records go in any case: a write to a table does not say which of them it reached. */
  dropTable(tableId: string | undefined): void {
    if (tableId) this.#tables.delete(tableId)
    else this.#tables.clear()
    this.#records.clear()
  }

  /** A table is a record too. */
  dropRecord(recordId: string): void {
    this.#records.delete(recordId)
    this.#tables.delete(recordId)
  }

  #tableIdOf(door: string, args: DoorArguments): string | undefined {
    const readsKernel = door === 'read_records_by_ids' && args.p_table_id === (this.#kernelId ?? KERNEL_TABLE_IDS.Table)
    if (readsKernel) return singleOf(args.p_record_ids)
    return levelSubjectOf(door, args) ?? textOr(args.p_table_id, undefined)
  }

  #askRecord(id: string): void {
    const asked = this.#records.get(id)
    if (asked && isFresh(asked)) return
    const prefetched = takePrefetchedBundle(this.host.organizationId, recordBundleKey(id))
    this.#keep(this.#records, id, prefetched ?? this.#request('record_page_bundle', { p_record_id: id }))
  }

  /** Any read of the table takes a prefetched bundle; only the reads that a table's page begins with ask for one. */
  #askTable(id: string, viewId: string | null, mayRequest: boolean): void {
    const asked = this.#tables.get(id)
    if (asked && isFresh(asked)) return
    const bundle =
      takePrefetchedBundle(this.host.organizationId, tableBundleKey(id, viewId)) ??
      (mayRequest ? this.#request('table_page_bundle', { p_table_id: id, p_view_id: viewId }) : undefined)
    if (bundle) this.#keep(this.#tables, id, bundle)
  }

  #request(door: string, args: DoorArguments): PrefetchedBundle {
    const { dataSource, schema, organizationId } = this.host
    const ask = () => dataSource.rpc(door, { p_organization_id: organizationId, ...args }, { schema })
    return { response: responseOf(ask), askedAt: Date.now() }
  }

  #keep(bundles: Map<string, Bundle>, id: string, { response, askedAt }: PrefetchedBundle): void {
    if (!this.#isListening) dropOnNews(new WeakRef(this))
    this.#isListening = true
    for (const [other, bundle] of bundles) if (!isFresh(bundle)) bundles.delete(other)
    const parts = response.then((responded) => {
      const stored = fieldOf(responded, 'error') ? undefined : fieldOf(fieldOf(responded, 'data'), 'parts')
      const good = recordsOf(stored).filter((part) => 'data' in part && !part.error)
      this.#kernelId ??= textOr(good.find(({ door }) => door === 'table_kernel_id')?.data, undefined)
      return new Map(good.map(({ door, args, data }) => [callKeyOf(textOr(door, ''), recordOf(args)), data]))
    })
    bundles.set(id, { askedAt, parts })
  }

  async #take(bundles: Map<string, Bundle>, id: string, callKey: string): Promise<BundledPart> {
    const bundle = bundles.get(id)
    const parts = await bundle?.parts
    // A bundle that was dropped on its way may tell of the time before a write.
    if (!bundle || bundles.get(id) !== bundle || !isFresh(bundle) || !parts?.has(callKey)) return undefined
    const data = parts.get(callKey)
    parts.delete(callKey)
    return { data }
  }

  async #learnedKernelId(): Promise<BundledPart> {
    if (!this.#kernelId) {
      // The reads that begin together with this one get the time to ask for their bundle.
      await nap(0)
      await Promise.all([...this.#tables.values()].map(({ parts }) => parts))
    }
    return this.#kernelId ? { data: this.#kernelId } : undefined
  }
}
