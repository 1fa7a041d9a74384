// A host that keeps rows, values and runs in memory, for tests and the gallery. What it answers can be changed at any time.
import type { DataPort, DataPortColumn, DataPortRow, RowsEvent } from '@quendal/data/entity'
import { failure, success } from '@quendal/data/results'
import { createListeners } from '@quendal/kit/listeners'
import {
  type AppletChannel,
  type AppletRecord,
  type AppletReport,
  appletRefusal,
  type JobRunAnswer,
  type JobRunEvent,
  type JobRunRef,
  type JobRunRequest,
  runStatusOf,
  runStream,
  type StreamMessage,
} from '../../contract'
import { detachedChannel } from '../frame/detached-channel'
import { valueStreamOf } from '../values/value-stream'

const ORGANIZATION = 'organization-1'

export const PRETEND_RECORD: AppletRecord = {
  id: 'applet-1',
  version: 1,
  organizationId: ORGANIZATION,
  slug: 'order-desk',
  published: true,
  files: {},
  entry: '',
  scope: {},
  pages: [],
  mandates: [{ alias: 'note', key: 'orders.note' }],
  sources: [],
  parentId: null,
  surfaceName: 'applets/applet-1',
  layout: null,
}

const textColumn = (key: string): DataPortColumn => ({
  key,
  label: key[0]?.toUpperCase() + key.slice(1),
  type: 'text',
  origin: 'custom',
  required: false,
  multi: false,
  readOnly: false,
})

type Values = Readonly<Record<string, unknown>>

/** The rows of each source, by alias; each row's columns are those of the first. */
type Tables = Readonly<Record<string, readonly Values[]>>

function pretendData(tables: Tables, tell: (alias: string, event: RowsEvent) => void) {
  const rowsOf = new Map(
    Object.entries(tables).map(([alias, rows]) => [
      alias,
      rows.map(
        (values, index): DataPortRow => ({
          _id: `${alias}-${index + 1}`,
          _version: 1,
          _organization_id: ORGANIZATION,
          ...values,
        }),
      ),
    ]),
  )
  const calls: string[] = []
  /** Takes the place of the next answers. */
  const refusals: Parameters<typeof failure>[0][] = []
  async function answer<Data>(call: string, work: () => Data) {
    calls.push(call)
    const refusal = refusals.shift()
    return refusal ? failure(refusal) : success(work())
  }
  const find = (alias: string, id: string) => rowsOf.get(alias)?.find(({ _id }) => _id === id) ?? null
  function put(alias: string, row: DataPortRow): DataPortRow {
    const rows = rowsOf.get(alias) ?? []
    const place = rows.findIndex(({ _id }) => _id === row._id)
    rowsOf.set(alias, place === -1 ? [...rows, row] : rows.with(place, row))
    tell(alias, { ids: [row._id] })
    return row
  }
  const port: DataPort = {
    ...detachedChannel.data,
    sources: () =>
      answer('sources', () => [...rowsOf.keys()].map((alias) => ({ alias, label: alias, kind: 'table' as const }))),
    columns: (alias) =>
      answer(`columns ${alias}`, () =>
        Object.keys(tables[alias]?.[0] ?? {})
          .filter((key) => !key.startsWith('_'))
          .map(textColumn),
      ),
    list: (alias) =>
      answer(`list ${alias}`, () => ({
        rows: rowsOf.get(alias) ?? [],
        total: rowsOf.get(alias)?.length ?? 0,
        cursor: null,
      })),
    get: (alias, id) => answer(`get ${id}`, () => find(alias, id)),
    create: (alias, values) =>
      answer(`create ${alias}`, () =>
        put(alias, { ...values, _id: crypto.randomUUID(), _version: 1, _organization_id: ORGANIZATION }),
      ),
    async update(alias, id, patch, version) {
      const row = find(alias, id)
      if (!row) return failure({ code: 'not_found', message: 'Gone.' })
      if (row._version !== version) {
        const contested_fields = Object.fromEntries(Object.keys(patch).map((key) => [key, row[key]]))
        const detail = { record_id: id, current_version: row._version, contested_fields }
        return failure({ code: 'stale_write', message: 'Somebody else wrote first.', detail })
      }
      return answer(`update ${id} on ${version}`, () => put(alias, { ...row, ...patch, _version: row._version + 1 }))
    },
    aggregate: (alias) =>
      answer(`aggregate ${alias}`, () => ({ groups: [], truncated: false, groupsTotal: rowsOf.get(alias)?.length })),
  }
  return {
    port,
    calls,
    refusals,
    rows: (alias: string) => rowsOf.get(alias) ?? [],
    /** What somebody else writes. */
    write(alias: string, id: string, patch: Values): void {
      const row = find(alias, id)
      if (row) put(alias, { ...row, ...patch, _version: row._version + 1 })
    },
  }
}

export interface PretendHostOptions {
  readonly record?: Partial<AppletRecord>
  readonly tables?: Tables
  /** Changes single parts of the channel. */
  readonly channel?: Partial<AppletChannel>
}

export function pretendHost({ record, tables = {}, channel: changed }: PretendHostOptions = {}) {
  const received = createListeners<[StreamMessage]>('a receiver of the pretended host threw')
  const subscriptions = new Map<string, string>()
  const past = new Map<string, unknown[]>()
  const asked: string[] = []
  const reports: AppletReport[] = []
  const values = new Map<string, unknown>()
  const started: JobRunRequest[] = []
  const answers = new Map<string, JobRunAnswer>()
  const handed: Values[] = []
  let ids = 0

  function emit(stream: string, payload: unknown): void {
    for (const [subscriptionId, name] of subscriptions) if (name === stream) received.tell({ subscriptionId, payload })
  }
  /** Runs keep their events for those who come later. */
  function emitRun({ requestId }: Pick<JobRunRef, 'requestId'>, ...events: JobRunEvent[]): void {
    const stream = runStream(requestId)
    past.set(stream, [...(past.get(stream) ?? []), ...events])
    for (const event of events) emit(stream, event)
  }
  const data = pretendData(tables, (alias, event) => emit(`rows:${alias}`, event))
  const whole = { ...PRETEND_RECORD, ...record }

  const channel: AppletChannel = {
    ...detachedChannel,
    kind: 'platform',
    appletId: whole.id,
    hostId: `platform:${whole.id}`,
    viewer: async () => ({
      userId: 'ada',
      organizationIds: [ORGANIZATION],
      activeOrganizationId: ORGANIZATION,
      guest: false,
    }),
    record: async () => whole,
    data: data.port,
    intelligence: {
      ...detachedChannel.intelligence,
      describe: async (key) => ({
        ok: true,
        data: {
          key,
          label: 'Write a note',
          goal: 'Writes a note.',
          outputKind: null,
          inputs: [],
          holder: { type: 'agent' },
        },
      }),
      async run(request) {
        const id = started.push(request)
        const ref = { requestId: `run-${id}`, conversationId: `chat-${id}`, mandateKey: request.key }
        return { ok: true, data: ref }
      },
      result: async ({ requestId }) => ({
        ok: true,
        data: answers.get(requestId) ?? { status: 'running', text: '', envelope: null },
      }),
      async answer(_ref, given) {
        handed.push(given)
        return { ok: true, data: null }
      },
      async rejoin(ref) {
        asked.push(`rejoin ${ref.requestId}`)
        const { status = '', text = '', envelope = null } = answers.get(ref.requestId) ?? {}
        if (runStatusOf(status) === 'done') {
          const told: JobRunEvent[] = [
            { type: 'text', delta: text },
            { type: 'result', envelope },
          ]
          emitRun(ref, { type: 'status', status: 'rejoined' }, ...told, { type: 'status', status })
        }
        return { ok: true, data: null }
      },
      listRuns: async () => ({ ok: true, data: [] }),
    },
    surface: {
      ...detachedChannel.surface,
      async mount(name, parent) {
        asked.push(`mount ${[name, parent].filter(Boolean).join(' in ')}`)
        return { ok: true, data: { mountId: name } }
      },
      async unmount(mountId) {
        asked.push(`unmount ${mountId}`)
      },
      getValue: async (name) => values.get(name),
      async setValue(name, value) {
        values.set(name, value)
        emit(valueStreamOf(name), value)
      },
      runAction: async (name) => appletRefusal('action_not_found', `This page has no action named "${name}".`),
    },
    events: {
      async on(stream) {
        asked.push(`on ${stream}`)
        ids += 1
        const subscriptionId = `sub-${ids}`
        subscriptions.set(subscriptionId, stream)
        // Past events come after the subscription's id was answered.
        queueMicrotask(() => {
          for (const payload of past.get(stream) ?? []) received.tell({ subscriptionId, payload })
        })
        return { subscriptionId }
      },
      async off(subscriptionId) {
        asked.push(`off ${subscriptions.get(subscriptionId)}`)
        subscriptions.delete(subscriptionId)
      },
    },
    reportError: (report) => void reports.push(report),
    receive: received.subscribe,
    ...changed,
  }
  return { channel, data, values, reports, asked, started, answers, handed, emit, emitRun, received }
}

export type PretendHost = ReturnType<typeof pretendHost>
