/*
 * Builds the object through which a page calls the database, and keeps one for each pair of client
 * and default schema. A call bound for the store's schema first waits for a session; it then
 * becomes a request, gets its capture filter and is awaited.
 */
import { dbOverHost, type HostClient } from '@quendal/data/connection/host-clients'
import { NO_ACCESS, NOT_THERE } from '@quendal/data/results/codes'
import { type CaptureFilter, installCaptureFilter, keepFailure } from '@quendal/data/wire/capture-filter'
import { globalSlot } from '@quendal/kit/global-slot'
import {
  type RecordsDataSource,
  type SourceOptions,
  STORE_SCHEMA,
  sessionReaderOf,
  storeRequest,
} from '../doors/data-source'
import { hearSessions, mayBeSignedIn } from './session'

const SIGNED_OUT = {
  code: NO_ACCESS,
  message: 'Nobody is signed in, so there is nothing to read.',
  hint: 'Sign in, then try again.',
  details: null,
}

function captureFilterOf({ allowAbsentDoor, allowRefusal, allowMissing }: SourceOptions): CaptureFilter | undefined {
  // Options that are off leave false or undefined here, which the filter removes. With neither
  // given, no refusal test is passed on.
  const answers: unknown[] = [allowRefusal && NO_ACCESS, allowMissing && NOT_THERE].filter(Boolean)
  return keepFailure({
    absentDoorOk: allowAbsentDoor,
    refusalIsAnswer: answers.length > 0 ? ({ code }) => answers.includes(code) : undefined,
  })
}

function pageDataSource(client: HostClient, ownSchema: string): RecordsDataSource {
  return {
    opensInOneCall: true,
    onSession: (listener) => hearSessions(client, listener),
    readSession: sessionReaderOf(client),
    schema: (name) => dbOverHost(client).client.schema(name),
    async rpc(door, args = {}, options = {}) {
      const { schema = ownSchema, opId } = options
      // The schema compared is the call's own if it names one, so a source made for another schema
      // can still wait. Being signed out is returned as an error, not thrown.
      if (schema === STORE_SCHEMA && !(await mayBeSignedIn(client))) return { data: null, error: SIGNED_OUT }
      const request = storeRequest(client, door, args, { schema, opId })
      // Must come before the return, because returning a thenable from an async function awaits
      // it.
      installCaptureFilter(request, captureFilterOf(options))
      return request
    },
  }
}

/** The page's one data source for a client and default schema. Its calls of the store wait briefly for a session. */
export function recordsDataSourceFor(client: HostClient, schema = STORE_SCHEMA): RecordsDataSource {
  const byClient = globalSlot(
    'quendal.records-ui.data-sources',
    () => new WeakMap<HostClient, Map<string, RecordsDataSource>>(),
  )
  // The sources hold their client, but a WeakMap entry does not keep its key alive.
  const bySchema = byClient.get(client) ?? new Map<string, RecordsDataSource>()
  const source = bySchema.get(schema) ?? pageDataSource(client, schema)
  byClient.set(client, bySchema.set(schema, source))
  return source
}
