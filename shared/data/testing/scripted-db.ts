import { tokenFor } from '@quendal/auth/testing/tokens'
import { createDb, type Db, type DbOptions } from '../connection/db'
import type { TableDoor } from '../doors/declarations'
import type { WireAnswer, WireError } from '../rest/answer'
import { createTokenClient, type TokenClientOptions } from '../rest/token-client'

export interface SentRequest {
  readonly method: string
  readonly path: string
  /** Decoded, without its `?`. */
  readonly query: string
  readonly headers: Readonly<Record<string, string>>
  readonly body: unknown
  readonly signal: AbortSignal | null | undefined
}

/** Returns a `Response`, or a value that is sent as JSON. `index` counts the requests from 0. */
export type Script = (request: SentRequest, index: number) => unknown

export interface ScriptedOptions extends Partial<Omit<DbOptions, 'client'>> {
  readonly role?: Db['role']
  readonly accessToken?: TokenClientOptions['accessToken']
}

const ADA = tokenFor('ada')

/** A connection over the real REST client whose server is the script, for what needs no database. */
export function scriptedDb(script: Script = () => [], options: ScriptedOptions = {}) {
  const { role = 'user', accessToken = () => ADA, ...rest } = options
  const sent: SentRequest[] = []
  const client = createTokenClient({
    url: 'https://database.test/',
    publishableKey: 'key',
    accessToken,
    async fetch(address, init) {
      const { pathname, searchParams } = new URL(String(address))
      const request = {
        method: init?.method ?? 'GET',
        path: pathname,
        query: [...searchParams].map((pair) => pair.join('=')).join('&'),
        headers: Object.fromEntries(new Headers(init?.headers)),
        body: typeof init?.body === 'string' ? JSON.parse(init.body) : undefined,
        signal: init?.signal,
      }
      const answer = await script(request, sent.push(request) - 1)
      return answer instanceof Response ? answer : Response.json(answer)
    },
  })
  return { db: { ...createDb({ client, ...rest }), role }, client, sent }
}

export const wireError = (fields: Partial<WireError>): WireError => ({
  message: null,
  details: null,
  hint: null,
  code: null,
  ...fields,
})

export const refusal = (status: number, code: string, message = 'refused') =>
  Response.json(wireError({ code, message }), { status })

export const wireAnswer = (fields: Partial<WireAnswer> = {}): WireAnswer => ({
  data: null,
  error: null,
  count: null,
  status: 200,
  statusText: '',
  ...fields,
})

/** A table with no rule but those named. */
export const tableWith = (facts: Partial<TableDoor> = {}): TableDoor => ({
  schema: 'app',
  name: 'notes',
  kind: 'table',
  type: null,
  pk: ['id'],
  org: { rule: 'none' },
  versioned: false,
  softDelete: false,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: false,
  createdBy: false,
  ...facts,
})
