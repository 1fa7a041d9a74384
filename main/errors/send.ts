import {
  answered,
  call,
  createDb,
  createTokenClient,
  type Db,
  isLostWrite,
  recordSystemError,
  TEST_RUN_HEADER,
} from '@quendal/data/calls'
import { isUuid } from '@quendal/kit/format'
import { textOf } from '@quendal/kit/unknown-value'
import type { PlatformAddresses } from '../addresses'
import { type Network, withinReadTimeout } from '../requests'
import type { SendResult } from './error-delivery'
import type { ErrorRow } from './row'

interface SendHost extends Network {
  readonly addresses: PlatformAddresses
  readonly env: NodeJS.ProcessEnv
}

/** The platform files the rows of a declared test run under that run. */
function declaredTestRun(env: NodeJS.ProcessEnv): string | null {
  const run = env.COMPANY_APP_TEST_RUN?.trim()
  return isUuid(run) ? run.toLowerCase() : null
}

function errorDb(addresses: PlatformAddresses, token: string, send: typeof fetch, testRun: string | null): Db {
  const client = createTokenClient({
    url: addresses.database,
    publishableKey: addresses.publishableKey,
    accessToken: async () => token,
    fetch: send,
  })
  return createDb({ client, ...(testRun !== null && { headers: { [TEST_RUN_HEADER]: testRun } }) })
}

/** Delivers one row with this token. It never rejects. */
export async function sendRow(host: SendHost, row: ErrorRow, token: string): Promise<SendResult> {
  try {
    const { data, error } = await withinReadTimeout(host.clock, host.addresses.database, (signal) => {
      const send: typeof fetch = (input, init) => host.fetch(input, { ...init, signal })
      const db = errorDb(host.addresses, token, send, declaredTestRun(host.env))
      return answered(() => call(db, recordSystemError, { p_error: row }))
    })
    if (error) {
      // The message of a lost write is for people, and its details say what happened.
      const said = isLostWrite(error) ? error.details : error.message
      return { error: `record_system_error failed: ${textOf(said).slice(0, 300)}` }
    }
    if (typeof data === 'string') return { id: data }
    return { error: `record_system_error returned no id: ${textOf(data).slice(0, 200)}` }
  } catch (error) {
    return { error: textOf(error) }
  }
}
