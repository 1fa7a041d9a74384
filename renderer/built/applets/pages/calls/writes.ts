import type { DataPort } from '@quendal/data/entity'
import { remember } from '@quendal/data/remember'
import { staleWriteFacts } from '@quendal/data/results/refusals'
import { isRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import type { AppletPageData } from '../page'
import { dryRun, type PageWrite } from './dry-run'
import { answerOf, ROW_IS_GONE, refuse, undeclaredSource } from './refuse'
import { readRowId } from './row-reference'
import { fieldsOf, type RowUpdate, readUpdate } from './update-arguments'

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

/** By source, row and version, the version that a write from here has made of it. */
const ownVersions = new WeakMap<Data, Map<string, number>>()

const versionKey = (alias: string, id: string, version: number) => JSON.stringify([alias, id, version])

function noteOwnWrite(data: Data, key: string, written: number): void {
  const versions = ownVersions.get(data) ?? new Map<string, number>()
  ownVersions.set(data, versions)
  remember(versions, key, written)
}

/** The row's version once it has everything that was written here since, as long as nobody else has changed it. */
function withOwnWrites(data: Data, alias: string, id: string, version: number): number {
  const next = ownVersions.get(data)?.get(versionKey(alias, id, version))
  return next === undefined ? version : withOwnWrites(data, alias, id, next)
}

async function update(data: Data, alias: string, { id, patch, version }: RowUpdate): Promise<PageCallAnswer> {
  const result = await data.update(alias, id, patch, version)
  if (result.ok && result.data._version > version) {
    noteOwnWrite(data, versionKey(alias, id, version), result.data._version)
  }
  const told = answerOf(result)
  if (told.ok || result.ok || result.error.code !== 'stale_write') return told
  const facts = staleWriteFacts({ code: result.error.code, detail: result.error.detail }, id)
  const { contested_fields = {}, current_version: changedVersion } = facts ?? {}
  const changed = { changedFields: Object.keys(contested_fields), ...(changedVersion && { changedVersion }) }
  return { ok: false, error: { ...told.error, ...changed } }
}

function carryOut(data: Data, alias: string, write: PageWrite): Promise<PageCallAnswer> {
  switch (write.method) {
    case 'create':
      return data.create(alias, write.values).then(answerOf)
    case 'update':
      return update(data, alias, write)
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

/**
 * Writes the patch of a stale update on that version of the row, and on what was written here since. Without a version, on the
 * row as it is now.
 */
export async function retryStaleUpdate(
  { channel, record }: Pick<AppletPageData, 'channel' | 'record'>,
  given: readonly unknown[],
  version?: number,
): Promise<PageCallAnswer> {
  const [alias] = given
  if (typeof alias !== 'string' || !record.sources.some((source) => source.alias === alias)) {
    return undeclaredSource(String(alias))
  }
  const read = readUpdate(given)
  if ('ok' in read) return read
  const { id } = read.update
  if (version !== undefined) {
    return update(channel.data, alias, { ...read.update, version: withOwnWrites(channel.data, alias, id, version) })
  }
  const row = await channel.data.get(alias, id)
  if (!row.ok) return answerOf(row)
  if (!row.data) return ROW_IS_GONE
  return update(channel.data, alias, { ...read.update, version: row.data._version })
}
