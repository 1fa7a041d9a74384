// A page bundle is one call that answers the first reads of a table's or a record's page. Its parts are held
// here until those reads ask for them.

import { recordOf, recordsOf, textOr } from '@quendal/data/stored-values'
import { KERNEL_TABLE_IDS } from '@quendal/data/types'
import { nap } from '@quendal/kit/nap'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { HeldAnswer } from '../doors/caller'
import { answerOf, type DoorArguments, type RecordsDataSource } from '../doors/data-source'
import { callKeyOf } from '../doors/kept-answers'
import { onRecordsChanged, onTableChanged } from '../signals'
import { HELD_MS, type PrimedBundle, recordBundleKey, tableBundleKey, takePrimedBundle } from './primed-bundles'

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

export interface BundleHost {
  readonly dataSource: RecordsDataSource
  readonly schema: string
  readonly organizationId: string
  doorReady(door: string): boolean
}

interface Bundle {
  readonly at: number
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

const isFresh = ({ at }: Bundle) => Date.now() - at < HELD_MS

/** Holds the answers weakly, so that listening to the page keeps no client alive. */
function forgetOnNews(answers: WeakRef<HeldAnswers>): void {
  const whileAlive = (forget: (held: HeldAnswers) => void) => {
    const held = answers.deref()
    if (held) forget(held)
    else for (const stop of stops) stop()
  }
  const stops = [
    onRecordsChanged((id) => whileAlive((held) => held.forgetRecord(id))),
    onTableChanged((id) => whileAlive((held) => held.forgetTable(id))),
  ]
}

export class HeldAnswers {
  readonly #tables = new Map<string, Bundle>()
  readonly #records = new Map<string, Bundle>()
  #kernelId: string | undefined
  #isListening = false

  constructor(private readonly host: BundleHost) {}

  /** Nothing means: call the door. */
  async answer(door: string, args: DoorArguments): Promise<HeldAnswer> {
    const { dataSource, doorReady } = this.host
    if (!dataSource.opensInOneCall) return undefined
    const recordId = doorReady('record_page_bundle') && recordIdOf(door, args)
    if (recordId) {
      const isRecordDoor = RECORD_DOORS.includes(door)
      if (isRecordDoor) this.#askRecord(recordId)
      const held = await this.#take(this.#records, recordId, callKeyOf(door, args))
      if (held || isRecordDoor) return held
    }
    if (!doorReady('table_page_bundle')) return undefined
    if (door === 'table_kernel_id') return this.#learnedKernelId()
    const tableId = this.#tableIdOf(door, args)
    if (!tableId) return undefined
    this.#askTable(tableId, door === 'grid_layout' ? textOr(args.p_view_id, null) : null, TABLE_DOORS.includes(door))
    return this.#take(this.#tables, tableId, callKeyOf(door, args))
  }

  /** Without an id, every table. Records go in any case: a write to a table does not say which of them it reached. */
  forgetTable(tableId: string | undefined): void {
    if (tableId) this.#tables.delete(tableId)
    else this.#tables.clear()
    this.#records.clear()
  }

  /** A table is a record too. */
  forgetRecord(recordId: string): void {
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
    const primed = takePrimedBundle(this.host.organizationId, recordBundleKey(id))
    this.#hold(this.#records, id, primed ?? this.#request('record_page_bundle', { p_record_id: id }))
  }

  /** Any read of the table takes a primed bundle; only the reads that a table's page begins with ask for one. */
  #askTable(id: string, viewId: string | null, mayRequest: boolean): void {
    const asked = this.#tables.get(id)
    if (asked && isFresh(asked)) return
    const bundle =
      takePrimedBundle(this.host.organizationId, tableBundleKey(id, viewId)) ??
      (mayRequest ? this.#request('table_page_bundle', { p_table_id: id, p_view_id: viewId }) : undefined)
    if (bundle) this.#hold(this.#tables, id, bundle)
  }

  #request(door: string, args: DoorArguments): PrimedBundle {
    const { dataSource, schema, organizationId } = this.host
    const ask = () => dataSource.rpc(door, { p_organization_id: organizationId, ...args }, { schema })
    return { answer: answerOf(ask), at: Date.now() }
  }

  #hold(bundles: Map<string, Bundle>, id: string, { answer, at }: PrimedBundle): void {
    if (!this.#isListening) forgetOnNews(new WeakRef(this))
    this.#isListening = true
    for (const [other, bundle] of bundles) if (!isFresh(bundle)) bundles.delete(other)
    const parts = answer.then((answered) => {
      const stored = fieldOf(answered, 'error') ? undefined : fieldOf(fieldOf(answered, 'data'), 'parts')
      const good = recordsOf(stored).filter((part) => 'data' in part && !part.error)
      this.#kernelId ??= textOr(good.find(({ door }) => door === 'table_kernel_id')?.data, undefined)
      return new Map(good.map(({ door, args, data }) => [callKeyOf(textOr(door, ''), recordOf(args)), data]))
    })
    bundles.set(id, { at, parts })
  }

  async #take(bundles: Map<string, Bundle>, id: string, key: string): Promise<HeldAnswer> {
    const bundle = bundles.get(id)
    const parts = await bundle?.parts
    // A bundle that was forgotten on its way may tell of the time before a write.
    if (!bundle || bundles.get(id) !== bundle || !isFresh(bundle) || !parts?.has(key)) return undefined
    const data = parts.get(key)
    parts.delete(key)
    return { data }
  }

  async #learnedKernelId(): Promise<HeldAnswer> {
    if (!this.#kernelId) {
      // The reads that begin together with this one get the time to ask for their bundle.
      await nap(0)
      await Promise.all([...this.#tables.values()].map(({ parts }) => parts))
    }
    return this.#kernelId ? { data: this.#kernelId } : undefined
  }
}
