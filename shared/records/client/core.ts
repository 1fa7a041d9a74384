import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import { sharedOpLedger } from '@quendal/data/entity/op-ledger'
import { mapStoreError, success } from '@quendal/data/results'
import { unreadableResponse } from '@quendal/data/results/refusals'
import { recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { doorWrites } from '@quendal/data/tables/door-list.generated'
import type { RecordsError, RecordsFailure, RecordsResult } from '@quendal/data/types'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { writeResponse } from '@quendal/data/wire/lost-write'
import { isRecord } from '@quendal/kit/unknown-value'
import { BusinessZones } from '../date-windows'
import { absentDoorError, isDoorReady, planNoteOf } from '../doors/absent'
import { type DoorCall, type DoorCallOptions, recordsDoorCaller } from '../doors/caller'
import { type DoorArguments, responseOf, STORE_SCHEMA } from '../doors/data-source'
import { type RecordsErrorReporter, recordsErrorReporter, reported } from '../doors/report'
import { aggCalendar } from './calendar'
import type { RecordsConfig } from './config'
import { limitsOf, type RecordsLimits } from './limits'
import { PageBundles } from './page-bundles'

const absent = (door: string) => absentDoorError(door, planNoteOf(door))

/** What the methods of one client share: its ways of calling doors, and all that it remembers. */
export class ClientCore {
  /** Empty for a client without an organization. The door caller then refuses the call and names what is missing. */
  readonly organizationId: string
  readonly schema: string
  readonly call: DoorCall
  /** The organization in which a record or table was last found, by its id. */
  readonly foundIn = new Map<string, string>()
  /** When a refresh of the computed values was last scheduled, by table. */
  readonly refreshedAt = new Map<string, number>()
  /** The time zones of the organizations that this client reaches. */
  readonly businessZones = new BusinessZones(async (organizationId) => {
    const calendar = await aggCalendar(this.of(organizationId))
    if (!calendar.ok) throw new Error(calendar.error.message)
    return calendar.data.time_zone
  })
  readonly #report: RecordsErrorReporter
  readonly #children = new Map<string, ClientCore>()
  #kernelRead: Promise<RecordsResult<string>> | undefined
  #limitsRead: Promise<RecordsLimits> | undefined

  constructor(readonly config: RecordsConfig) {
    this.organizationId = config.organizationId ?? ''
    this.schema = config.schema ?? STORE_SCHEMA
    this.#report = recordsErrorReporter(config.onError)
    const { schema, organizationId, doorReady } = this
    const { dataSource } = config
    forgetOnPersonChange(this, (core) => core.#forgetReads())
    const bundles = new PageBundles({ dataSource, schema, organizationId, doorReady })
    this.call = recordsDoorCaller({
      dataSource,
      schema,
      onError: this.#report,
      doorReady,
      absent,
      held: (door, args) => bundles.partFor(door, args),
      wrote: (_door, args) => bundles.dropTable(textOr(args.p_table_id, undefined)),
    })
  }

  readonly doorReady = (door: string) => isDoorReady(this.config, door)

  /** Calls a door in the client's organization. */
  ask<Data = unknown>(door: string, args: DoorArguments, where: string, options?: DoorCallOptions) {
    return this.call<Data>(door, { p_organization_id: this.organizationId, ...args }, where, options)
  }

  /** The same for a door that returns rows. */
  async askRows(door: string, args: DoorArguments, where: string) {
    return this.rowsOf(await this.ask(door, args, where), where)
  }

  /** For a door that may be missing from the generated list: the store is then asked all the same, once. */
  async callLoose<Data = unknown>(door: string, args: DoorArguments, where: string): Promise<RecordsResult<Data>> {
    if (this.doorReady(door)) return this.call(door, args, where)
    const response = await this.#straight(this.schema, door, args)
    const { data, error } = doorWrites(this.schema, door) ? writeResponse(response) : response
    if (!error) return success(data as Data)
    return this.refuse(isAbsentDoor(error.code) ? absent(door) : mapStoreError(error, where), where)
  }

  /** The same in the client's organization. */
  askLoose<Data = unknown>(door: string, args: DoorArguments, where: string) {
    return this.callLoose<Data>(door, { p_organization_id: this.organizationId, ...args }, where)
  }

  /** Calls a function of another schema, once. `asked` describes the call in the report of a time-out. */
  async callIn(schema: string, door: string, args: DoorArguments, where: string, asked?: string) {
    const { data, error } = await this.#straight(schema, door, args)
    if (!error) return success(data)
    const mapped = mapStoreError(error, where)
    return reported(this.#report, mapped, where, mapped.code === 'timed_out' ? asked : undefined)
  }

  #straight(schema: string, door: string, args: DoorArguments) {
    return responseOf(() => this.config.dataSource.rpc(door, args, { schema }))
  }

  /** Reports a refusal of the client's own, and returns it. */
  refuse(error: RecordsError, where: string): RecordsFailure {
    return reported(this.#report, error, where)
  }

  /** Refuses a response that cannot be read. Taken for "there is nothing", it could cost somebody their data. */
  unreadable(where: string, words: Partial<Pick<RecordsError, 'message' | 'hint'>> = {}): RecordsFailure {
    return this.refuse({ ...unreadableResponse(where), ...words }, where)
  }

  rowsOf(result: RecordsResult<unknown>, where: string): RecordsResult<Stored[]> {
    if (!result.ok) return result
    return Array.isArray(result.data ?? []) ? success(recordsOf(result.data)) : this.unreadable(where)
  }

  recordOf(result: RecordsResult<unknown>, where: string): RecordsResult<Stored> {
    if (!result.ok) return result
    return isRecord(result.data) ? success(result.data) : this.unreadable(where)
  }

  mintOpId(): string {
    return (this.config.opLedger ?? sharedOpLedger).mint()
  }

  /** The id of the table whose records are the tables themselves. It is read once, and again after a failure. */
  tableKernelId(where: string): Promise<RecordsResult<string>> {
    this.#kernelRead ??= this.call<string>('table_kernel_id', {}, where).then((read) => {
      if (!read.ok) this.#kernelRead = undefined
      return read
    })
    return this.#kernelRead
  }

  limits(): Promise<RecordsLimits> {
    this.#limitsRead ??= this.ask('records_limits', {}, 'recordsLimits').then((read) => limitsOf(read.ok && read.data))
    return this.#limitsRead
  }

  #forgetReads(): void {
    this.foundIn.clear()
    this.businessZones.forget()
    this.#limitsRead = undefined
  }

  /** The core that serves an organization: this one for its own. */
  of(organizationId: string): ClientCore {
    return organizationId === this.organizationId ? this : this.boundTo(organizationId)
  }

  /** A core that knows of this organization alone. */
  boundTo(organizationId: string): ClientCore {
    const { organizationIds, ...config } = this.config
    if (organizationId === this.organizationId && !organizationIds?.length) return this
    const child = this.#children.get(organizationId) ?? new ClientCore({ ...config, organizationId })
    this.#children.set(organizationId, child)
    return child
  }
}
