// `npm run data-tour [-- --faults] [--port 22443]`: the data layer by itself, as a page uses it, against the local
// platform of a running `./start`. With `--faults` the platform misbehaves on the way, and the rows must be the same.
import { createHash } from 'node:crypto'
import { parseArgs } from 'node:util'
import { connectPage, createPageTokenClient } from '@quendal/data'
import { createLiveChannels } from '@quendal/data/live'
import { messageOf } from '@quendal/kit/message-of'
import { stableJson } from '@quendal/kit/stable-json'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { localTrust } from '@quendal/local-platform/certificates'
import { connectControl } from '@quendal/local-platform/control/client'
import type { Fault } from '@quendal/local-platform/control/contract'
import { DEMO_PEOPLE, DEMO_TABLES, type DemoPerson } from '@quendal/local-platform/demo'
import { socketClassOf } from '@quendal/local-platform/testing/socket'
import {
  createRecordsClient,
  openTableNotices,
  type RecordsClient,
  type RecordsResult,
  recordsDataSourceFor,
  staleWriteFacts,
  type TableNotice,
} from '@quendal/records'
import type { ListedRow } from '@quendal/records/client/reads/lists'
import { LOCAL_PLATFORM_PORT, localSettings } from '@quendal/settings'
import { createFetch } from '@quendal/window-layer/requests/fetch'
import { tourKinds } from './kind-tour'

const { values: asked } = parseArgs({
  options: { faults: { type: 'boolean' }, port: { type: 'string', default: String(LOCAL_PLATFORM_PORT) } },
})
/**
 * An option's value arrives as text, hence the text default above and the conversion here.
 */
const port = Number(asked.port)
const settings = { ...localSettings(port), localTrust: await localTrust() }
const platformFetch = createFetch(settings.localTrust)

const { ada, ben } = DEMO_PEOPLE
const TABLE = DEMO_TABLES.orders
const LIVE_WAIT_MS = 30_000

const [READ, WRITE] = ['/rest/v1/rpc/read_records_keyset', '/rest/v1/rpc/record_update']
/**
 * They are added in this order, and the test expects to meet them in it: three while the table is
 * read, then 40001 twice on the first save.
 */
const FAULTS: readonly Fault[] = [
  { path: READ, answer: { kind: 'database-error', code: 'PGRST303' } },
  { path: READ, answer: { kind: 'database-error', code: 'PGRST002' } },
  { path: READ, answer: { kind: 'cut', when: 'after' } },
  { path: WRITE, answer: { kind: 'database-error', code: '40001' }, times: 2 },
]

/** What went wrong on the wire, so that a tour with faults shows that it met them. */
const mishaps: string[] = []

/**
 * Only Ada's client goes through this. It passes answers and failures on unchanged, so whatever
 * retries behind the client still sees them.
 */
const notingFetch: typeof fetch = async (address, request) => {
  try {
    const answer = await platformFetch(address, request)
    // A body can be read only once, so the code is taken from a clone and the caller gets the
    // answer unread.
    if (!answer.ok) mishaps.push(textFieldOf(await answer.clone().json(), 'code'))
    return answer
  } catch (failure) {
    mishaps.push('cut connection')
    throw failure
  }
}

/**
 * Turns a refused result into an exception, with the diagnostic where there is one, so that the
 * steps of the tour can go straight on with the data.
 */
function dataOf<Data>(answer: RecordsResult<Data>): Data {
  if (!answer.ok) throw new Error(`${answer.error.code}: ${answer.error.diagnostic ?? answer.error.message}`)
  return answer.data
}

/**
 * Uses `platformFetch` directly, so a failed sign-in is never listed among the mishaps. A request
 * that gets no answer becomes the hint to start the platform, while an answer with an error status
 * is reported with that status.
 */
async function signIn({ email, password }: DemoPerson): Promise<string> {
  const answer = await platformFetch(`${settings.database}/auth/v1/token?grant_type=password`, {
    method: 'POST',
    headers: { apikey: settings.publishableKey, 'content-type': 'application/json' },
    body: JSON.stringify({ email, password }),
  }).catch((cause) => Promise.reject(new Error(`${settings.database} does not answer. Start it: ./start`, { cause })))
  if (!answer.ok) throw new Error(`${email} could not sign in (HTTP ${answer.status}).`)
  return textFieldOf(await answer.json(), 'access_token')
}

/** Ada's page, connected as a built page is. */
async function firstClient(): Promise<RecordsClient> {
  const accessToken = await signIn(ada)
  // The session hands out the one token fetched above, and the page's requests go through
  // `notingFetch`.
  const page = await connectPage({ session: async () => ({ accessToken }) }, { ...settings, fetch: notingFetch })
  if (!page) throw new Error('The page was not connected.')
  const { memberships, error } = page.organization.snapshot()
  if (error) throw new Error(error)
  console.log(`Signed in as ${ada.name}. Organizations:`)
  for (const { name, role } of memberships) console.log(`  ${name} (${role})`)
  return createRecordsClient({
    dataSource: recordsDataSourceFor(page.backendClient),
    organizationId: TABLE.organizationId,
  })
}

/** Ben's, which listens to the table. */
async function secondClient(hear: (notice: TableNotice) => void): Promise<RecordsClient> {
  const token = await signIn(ben)
  const { database: url, publishableKey } = settings
  // Ben's requests bypass `notingFetch`. His write in `editTwice` is meant to be refused, and must
  // not show up as a fault that was met.
  const client = createPageTokenClient({ url, publishableKey, session: () => token, fetch: platformFetch })
  // Resolved by the first 'connected' status; later ones change nothing.
  const joined = Promise.withResolvers<void>()
  createLiveChannels(client, socketClassOf({ port, settings })).open({
    ...openTableNotices(TABLE.id, hear, () => {}),
    status: (status) => status === 'connected' && joined.resolve(),
  })
  // The client is returned only once the channel is joined. Otherwise the first edit could be
  // saved before anybody listens, and its notice would be missed.
  await inTime(joined.promise, "The table's channel could not be joined.")
  return createRecordsClient({ dataSource: client, organizationId: TABLE.organizationId, onError() {} })
}

/**
 * Whichever settles first wins. The timer is not cleared, but when it fires after the work is
 * done, its rejection has no effect.
 */
function inTime<Value>(work: Promise<Value>, otherwise: string): Promise<Value> {
  return Promise.race([work, new Promise<never>((_, fail) => setTimeout(fail, LIVE_WAIT_MS, new Error(otherwise)))])
}

const lineOf = ({ document }: ListedRow) => `  ${document.name}  ${document.ordered_on}  ${document.amount}`

async function readWhole(records: RecordsClient): Promise<ListedRow[]> {
  // At 1000 rows a page, the 2500 rows that the test expects take at least three requests, so the
  // cursor is really put to use.
  const question = { table_id: TABLE.id, sort: [{ field: 'name', direction: 'asc', as: 'text' }], limit: 1000 } as const
  let page = dataOf(await records.listKeyset(question))
  // The count comes from the first page and is compared with the rows collected from all of them.
  const { total } = page
  const rows = [...page.rows]
  // Each page brings the cursor for the next, and a page without one is the last.
  while (page.cursor) {
    page = dataOf(await records.listKeyset({ ...question, after: page.cursor }))
    rows.push(...page.rows)
  }
  // The version is left out, since every tour raises that of the edited row. With it, the digests
  // of two tours would differ although the rows are the same.
  const digest = createHash('sha256').update(stableJson(rows.map(({ id, document }) => [id, document])))
  console.log(
    `\n${TABLE.name}: ${total} rows counted, ${rows.length} read, digest ${digest.digest('hex').slice(0, 12)}`,
  )
  console.log([...rows.slice(0, 3).map(lineOf), '  …', ...rows.slice(-1).map(lineOf)].join('\n'))
  if (rows.length !== total) throw new Error('The table was not read whole.')
  return rows
}

/** Both have read the row at one version, and both save. */
async function editTwice(records: RecordsClient, { id, version, document }: ListedRow): Promise<void> {
  const heard = Promise.withResolvers<TableNotice>()
  // Ben must be listening before the first save below. Notices about other rows are passed over.
  const second = await secondClient((notice) => notice.record_ids?.includes(id) && heard.resolve(notice))
  const amount = Number(document.amount)
  // Each edit counts from the amount that was read, so `edit(0)` restores it. With an amount of
  // 250, `edit(1)` writes 251 and `edit(2)` 252.
  const edit = (by: number) => ({ record_id: id, patch: { amount: amount + by }, expectedVersion: version })

  // This stands before the `try`, since a save that fails leaves nothing to put back and no
  // version to do it with.
  const saved = dataOf(await records.recordUpdate(edit(1)))
  try {
    console.log(
      `\n${ada.name} changed ${document.name} from ${amount} to ${amount + 1}: saved as version ${saved.version}.`,
    )
    const refused = await second.recordUpdate(edit(2))
    // Both a save that went through and a refusal for another reason leave `stale` empty, and
    // either ends the tour.
    const stale = refused.ok ? undefined : staleWriteFacts(refused.error, id)
    if (!stale) throw new Error(`The second edit was not refused as stale: ${JSON.stringify(refused)}`)
    console.log(
      `${ben.name} changed it on version ${version}: refused, the current version is ${stale.current_version} with ${JSON.stringify(stale.contested_fields)}.`,
    )
    console.log(`${ben.name} received the notice ${JSON.stringify(await inTime(heard.promise, 'No notice came.'))}.`)
  } finally {
    // So that every tour reads the same rows.
    dataOf(await records.recordUpdate({ ...edit(0), expectedVersion: saved.version }))
  }
}

/** Both people and a visitor, who see different kinds. */
async function readKinds(): Promise<void> {
  let requests = 0
  // Counts only what the readers' clients send. The sign-ins below go through `platformFetch` and
  // stay out of the number.
  const countingFetch: typeof fetch = (address, request) => {
    requests += 1
    return platformFetch(address, request)
  }
  const { database: url, publishableKey } = settings
  // A null token stands for somebody who has not signed in.
  const readerWith = (name: string, id: string | null, token: string | null) => ({
    name,
    id,
    client: createPageTokenClient({ url, publishableKey, session: () => token, fetch: countingFetch }),
  })
  const people = [ada, ben].map(async (person) => readerWith(person.name, person.id, await signIn(person)))
  // `Promise.all` keeps the order of the people, whoever signs in first. The count is passed as a
  // function, so that it is read when it is needed and not now.
  await tourKinds([...(await Promise.all(people)), readerWith('A visitor', null, null)], () => requests)
}

async function tour(): Promise<void> {
  const records = await firstClient()
  // Without `--faults` there is no control, and the optional calls below do nothing.
  const control = asked.faults ? connectControl(settings, platformFetch) : undefined
  try {
    // Added only after Ada's page is connected, so that the first read is what meets them.
    for (const fault of FAULTS) await control?.addFault(fault)
    const [first] = await readWhole(records)
    if (!first) throw new Error(`${TABLE.name} has no row to edit.`)
    await editTwice(records, first)
    await readKinds()
  } finally {
    // Also after a failure, since the platform runs on and would keep faults that were not met.
    await control?.clearFaults()
  }
  console.log(`\nFaults met: ${mishaps.join(', ') || 'none'}.`)
}

// It ends itself, since the socket would keep it alive.
try {
  await tour()
  process.exit(0)
} catch (failure) {
  // Only the message is printed, and the exit status tells the caller that the tour failed.
  console.error(messageOf(failure))
  process.exit(1)
}
