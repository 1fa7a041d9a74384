// An applet's host with orders, customers and a job that writes, for the sections of this folder.
import type { AppletColumn, AppletPage, JobInput, JobRunRef } from '@quendal/applets/contract'
import { type PretendHost, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import type { DataPortRow } from '@quendal/data/entity'
import { success } from '@quendal/data/results'
import { nap } from '@quendal/kit/nap'
import { work } from '../../samples'

const STATES = ['Open', 'Packed', 'Sent', 'Paid']
const GOODS = ['Tea', 'Rye', 'Oats', 'Bran', 'Honey', 'Salt']

const customers = Array.from({ length: 620 }, (_, index) => ({ name: `${GOODS[index % 6]} house ${index + 1}` }))

const orders = Array.from({ length: 180 }, (_, index) => ({
  name: `${GOODS[index % 6]} for customer ${index + 1}`,
  customer: [{ token: 'record', id: `customers-${index + 1}`, label: customers[index]?.name ?? null }],
  watchers: [],
  state: STATES[index % 4],
  tags: index % 3 ? ['gift'] : [],
  amount: 12.5 * (index + 1),
  due: `2026-03-${String((index % 28) + 1).padStart(2, '0')}`,
  sent: index % 4 > 1 ? '2026-03-05T14:30:00Z' : null,
  paid: index % 4 === 3,
  note: index % 7 ? '' : 'Leave it at the back door.',
  ...(index === 4 && { _archived_at: '2026-03-05T12:00:00Z', _archived_by_name: 'Ada' }),
}))

const choices = (values: readonly string[]) => values.map((value) => ({ value, label: value }))

const column = (key: string, type: string, more: Partial<AppletColumn> = {}): AppletColumn => ({
  ...{ key, label: key.replace(/^./, (letter) => letter.toUpperCase()), type, origin: 'custom' },
  ...{ required: false, multi: false, readOnly: false },
  ...more,
})

export const ORDER_COLUMNS: readonly AppletColumn[] = [
  column('name', 'text', { title: true, required: true }),
  column('customer', 'relation', { linksToSource: 'customers' }),
  column('watchers', 'relation', { linksToSource: 'customers', multi: true }),
  column('state', 'select', { choices: choices(STATES), required: true }),
  column('tags', 'multi_select', { choices: choices(['gift', 'fragile', 'cold']), multi: true }),
  column('amount', 'currency', { format: { id: 'currency', options: { currency: 'EUR' } } }),
  column('due', 'datetime', { format: { id: 'date' } }),
  column('sent', 'datetime', { format: { id: 'datetime' } }),
  column('paid', 'checkbox'),
  column('note', 'long_text'),
]

const INPUTS: readonly JobInput[] = [
  { name: 'tone', label: 'Tone', kind: 'text', required: true, options: choices(['Kind', 'Short', 'Formal']) },
  { name: 'topic', label: 'Topic', kind: 'text', required: true, placeholder: 'Such as a late delivery' },
  { name: 'length', label: 'Sentences', kind: 'number', required: false, help: 'As many as it needs when empty.' },
  { name: 'sign', label: 'Sign it', kind: 'boolean', required: false },
]

const ANSWER =
  'Thank you for your order. It leaves our house on Monday and is with you on Wednesday. If nobody is at home, we leave it with a neighbour.'

interface DeskOptions {
  readonly pages?: readonly AppletPage[]
  /** The job asks for nothing but a text. */
  readonly asksNothing?: boolean
}

/** Everything works, a little later as over a network. */
export function orderDesk({ pages = [], asksNothing = false }: DeskOptions = {}): PretendHost {
  const host = pretendHost({ tables: { orders, customers }, record: { pages } })
  const { data, intelligence, nav } = host.channel
  const list = data.list
  data.columns = async (alias) =>
    success([...(alias === 'orders' ? ORDER_COLUMNS : [column('name', 'text', { title: true })])])
  data.list = async (alias, options = {}, cursor) => {
    const all = await list(alias)
    if (!all.ok) return all
    const isWanted = (row: DataPortRow) =>
      Boolean(row._archived_at) === (options.archived === true) &&
      String(row.name)
        .toLowerCase()
        .includes(options.search?.toLowerCase() ?? '')
    const rows = all.data.rows.filter(isWanted)
    const [from, size] = [Number(cursor ?? 0), options.pageSize ?? 50]
    const next = from + size
    return success({
      rows: rows.slice(from, next),
      total: rows.length,
      cursor: next < rows.length ? String(next) : null,
    })
  }
  data.restore = async (alias, id) => {
    await work()
    host.data.write(alias, id, { _archived_at: null })
    return success(undefined)
  }

  const describe = intelligence.describe
  intelligence.describe = async (key) => {
    const described = await describe(key)
    return asksNothing || !described.ok ? described : { ok: true, data: { ...described.data, inputs: INPUTS } }
  }
  async function write(ref: JobRunRef): Promise<void> {
    await work()
    for (const word of ANSWER.split(' ')) {
      host.emitRun(ref, { type: 'text', delta: `${word} ` })
      await nap(40)
    }
    host.emitRun(ref, { type: 'status', status: 'completed' })
  }
  const start = intelligence.run
  intelligence.run = async (request) => {
    await work()
    const started = await start(request)
    if (started.ok) void write(started.data)
    return started
  }
  intelligence.continue = (ref) => intelligence.run({ key: ref.mandateKey })
  intelligence.stop = async () => ({ ok: true, data: null })
  intelligence.listRuns = async (mandateKey) => ({
    ok: true,
    data: ['2026-03-05T14:30:00Z', '2026-03-04T09:05:00Z', '2026-02-11T17:42:00Z'].map((startedAt, index) => {
      const requestId = `past-${index}`
      host.answers.set(requestId, { status: 'completed', text: ANSWER, envelope: null })
      return { ref: { requestId, conversationId: requestId, mandateKey }, startedAt, status: 'completed' }
    }),
  })

  let path: readonly string[] = []
  nav.current = async () => ({ path, params: {} })
  nav.go = async (to) => {
    path = to.split('/').filter(Boolean)
    host.emit('nav', { path, params: {} })
  }
  return host
}
