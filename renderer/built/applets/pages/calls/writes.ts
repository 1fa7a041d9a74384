import type { DataPort, DataPortResult } from '@quendal/data/entity'
import { type StaleWriteFacts, staleWriteFacts } from '@quendal/data/results/refusals'
import { isRecord } from '@quendal/kit/unknown-value'
import { writeRebased } from '@quendal/records-ui/versioned-writes'
import type { PageCallAnswer } from '../bridge/messages'
import type { AppletPageData } from '../page'
import { dryRun, type PageWrite } from './dry-run'
import { answerOf, ROW_IS_GONE, refuse, undeclaredSource } from './refuse'
import { readRowId } from './row-reference'
import { fieldsOf, readUpdate } from './update-arguments'

type Data = Pick<DataPort, 'sources' | 'columns' | 'get' | 'create' | 'update' | 'archive' | 'restore'>

function readWrite(method: PageWrite['method'], given: readonly unknown[]) {
  const [, second, third] = given
  if (method === 'create') return { write: { method, values: fieldsOf(second) }, options: third } as const
  if (method === 'update') {
    const read = readUpdate(given)
    return 'ok' in read ? read : ({ write: { method, ...read.update }, options: read.options } as const)
  }
  const read = readRowId(method, second)
  return 'id' in read ? ({ write: { method, id: read.id }, options: third } as const) : read
}

/** Whether the page asks for a trial; its refusal when it asks for something else. */
function readOptions(method: string, options: unknown): { readonly isTrial: boolean } | PageCallAnswer {
  if (options === undefined || options === null) return { isTrial: false }
  const odd = isRecord(options) ? Object.keys(options).find((key) => key !== 'dryRun') : ''
  if (odd === undefined) return { isTrial: fieldsOf(options).dryRun === true }
  const named = odd ? `, not "${odd}"` : ''
  return refuse('unknown_option', `orvek.${method} takes { dryRun: true } as its options${named}. Nothing was written.`)
}

/** Also what somebody else has made of the row meanwhile. */
function updateAnswer(result: DataPortResult<unknown>, id: string): PageCallAnswer {
  const told = answerOf(result)
  if (told.ok || result.ok || result.error.code !== 'stale_write') return told
  return { ok: false, error: { ...told.error, theirs: staleWriteFacts(result.error, id) ?? null } }
}

function carryOut(data: Data, alias: string, write: PageWrite): Promise<PageCallAnswer> {
  switch (write.method) {
    case 'create':
      return data.create(alias, write.values).then(answerOf)
    case 'update':
      return data.update(alias, write.id, write.patch, write.version).then((result) => updateAnswer(result, write.id))
    case 'archive':
    case 'restore':
      return data[write.method](alias, write.id).then(answerOf)
  }
}

export async function writeCall(
  data: Data,
  method: PageWrite['method'],
  alias: string,
  given: readonly unknown[],
): Promise<PageCallAnswer> {
  const read = readWrite(method, given)
  if ('ok' in read) return read
  const options = readOptions(method, read.options)
  if ('ok' in options) return options
  return options.isTrial ? dryRun(data, alias, read.write) : carryOut(data, alias, read.write)
}

/** Writes the patch of a stale update over what the person was told of, and over no later change of the same fields. */
export async function retryStaleUpdate(
  { channel: { data }, record }: Pick<AppletPageData, 'channel' | 'record'>,
  given: readonly unknown[],
  theirs: StaleWriteFacts | null,
): Promise<PageCallAnswer> {
  const [alias] = given
  if (typeof alias !== 'string' || !record.sources.some((source) => source.alias === alias)) {
    return undeclaredSource(String(alias))
  }
  const read = readUpdate(given)
  if ('ok' in read) return read
  const { id, patch } = read.update
  let told = theirs
  if (!told) {
    const row = await data.get(alias, id)
    if (!row.ok) return answerOf(row)
    if (!row.data) return ROW_IS_GONE
    told = { current_version: row.data._version, contested_fields: row.data }
  }
  const { current_version: version, contested_fields: seen } = told
  const result = await writeRebased({ id, patch, version, seen }, (now = version) => data.update(alias, id, patch, now))
  return updateAnswer(result, id)
}
