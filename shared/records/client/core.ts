import { sharedOpLedger } from '@quendal/data/entity/op-ledger'
import { mapStoreError, success } from '@quendal/data/results'
import { UNREADABLE_ANSWER } from '@quendal/data/results/refusals'
import { recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import type { RecordsError, RecordsFailure, RecordsResult } from '@quendal/data/types'
import { isAbsentDoor } from '@quendal/data/wire/capture-filter'
import { isRecord } from '@quendal/kit/unknown-value'
import { absentDoorError, isDoorReady, laneNoteOf } from '../doors/absent'
import { type DoorCall, type DoorCallOptions, recordsDoorCaller } from '../doors/caller'
import { answerOf, type DoorArguments, STORE_SCHEMA } from '../doors/data-source'
import { type RecordsErrorReporter, recordsErrorReporter, reported } from '../doors/report'
import type { RecordsConfig } from './config'
import { HeldAnswers } from './held-answers'
import { limitsOf, type RecordsLimits } from './limits'

const absent = (door: string) => absentDoorError(door, laneNoteOf(door))

/** What the methods of one client share: its ways of calling doors, and all that it remembers. */
export class ClientCore {
  /** Empty without one, which the door caller refuses by name. */
  readonly organizationId: string
  readonly schema: string
  readonly call: DoorCall
  /** The organization in which a record or table was last found, by its id. */
  readonly foundIn = new Map<string, string>()
  /** When a refresh of kept values was last scheduled, by table. */
  readonly refreshedAt = new Map<string, number>()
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
    const held = new HeldAnswers({ dataSource, schema, organizationId, doorReady })
    this.call = recordsDoorCaller({
      dataSource,
      schema,
      onError: this.#report,
      doorReady,
      absent,
      held: (door, args) => held.answer(door, args),
      wrote: (_door, args) => held.forgetTable(textOr(args.p_table_id, undefined)),
    })
  }

  readonly doorReady = (door: string) => isDoorReady(this.config, door)

  /** The door call, in the client's organization. */
  ask<Data = unknown>(door: string, args: DoorArguments, where: string, options?: DoorCallOptions) {
    return this.call<Data>(door, { p_organization_id: this.organizationId, ...args }, where, options)
  }

  /** The same for a door that answers rows. */
  async askRows(door: string, args: DoorArguments, where: string, options?: DoorCallOptions) {
    return this.rowsOf(await this.ask(door, args, where, options), where)
  }

  /** For a door that the generated list may lack: the store is asked all the same, once. */
  async callLoose<Data = unknown>(door: string, args: DoorArguments, where: string): Promise<RecordsResult<Data>> {
    if (this.doorReady(door)) return this.call(door, args, where)
    const { data, error } = await this.#straight(this.schema, door, args)
    if (!error) return success(data as Data)
    return this.refuse(isAbsentDoor(error.code) ? absent(door) : mapStoreError(error, where), where)
  }

  /** The loose call, in the client's organization. */
  askLoose<Data = unknown>(door: string, args: DoorArguments, where: string) {
    return this.callLoose<Data>(door, { p_organization_id: this.organizationId, ...args }, where)
  }

  /** A function of another schema, once. `asked` tells the report what timed out. */
  async callIn(schema: string, door: string, args: DoorArguments, where: string, asked?: string) {
    const { data, error } = await this.#straight(schema, door, args)
    if (!error) return success(data)
    const mapped = mapStoreError(error, where)
    return reported(this.#report, mapped, where, mapped.code === 'timed_out' ? asked : undefined)
  }

  #straight(schema: string, door: string, args: DoorArguments) {
    return answerOf(() => this.config.dataSource.rpc(door, args, { schema }))
  }

  /** Reports a refusal of the client's own, and answers it. */
  refuse(error: RecordsError, where: string): RecordsFailure {
    return reported(this.#report, error, where)
  }

  /** What cannot be read is never taken for "nothing". */
  unreadable(where: string, message = UNREADABLE_ANSWER.message, hint?: string): RecordsFailure {
    return this.refuse({ ...UNREADABLE_ANSWER, message, ...(hint && { hint }) }, where)
  }

  rowsOf(answer: RecordsResult<unknown>, where: string): RecordsResult<Stored[]> {
    if (!answer.ok) return answer
    return Array.isArray(answer.data ?? []) ? success(recordsOf(answer.data)) : this.unreadable(where)
  }

  recordOf(answer: RecordsResult<unknown>, where: string): RecordsResult<Stored> {
    if (!answer.ok) return answer
    return isRecord(answer.data) ? success(answer.data) : this.unreadable(where)
  }

  mintOpId(): string {
    return (this.config.opLedger ?? sharedOpLedger).mint()
  }

  /** The table whose records are the tables. Read once, and again after a failure. */
  tableKernelId(where: string): Promise<RecordsResult<string>> {
    this.#kernelRead ??= this.call<string>('table_kernel_id', {}, where).then((answer) => {
      if (!answer.ok) this.#kernelRead = undefined
      return answer
    })
    return this.#kernelRead
  }

  limits(): Promise<RecordsLimits> {
    this.#limitsRead ??= this.ask('records_limits', {}, 'recordsLimits').then((read) => limitsOf(read.ok && read.data))
    return this.#limitsRead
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
