import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { PostgrestClient } from '@supabase/postgrest-js'
import { sendOrTellOffline } from '../wire/lost-write'
import { argumentsInAddress, arrayText, listItem } from './address-values'
import type { WireAnswer } from './answer'
import type { BackendClient, FilterValue, RestRequest, SchemaClient } from './client'
import type { RequestHeaders } from './headers'
import { withEachRequest } from './requests'

type Token = string | null | undefined

/** Where a client's requests go, and as whom. The live channels connect with the same three. */
export interface DatabaseAccess {
  /** The origin of the hosted database. */
  readonly url: string
  readonly publishableKey: string
  /** Asked at every request. Without a token the request goes out as a visitor's. */
  readonly accessToken: () => Token | Promise<Token>
}

export interface TokenClient extends BackendClient {
  readonly access: DatabaseAccess
}

export function createRestClient(access: DatabaseAccess, send: typeof fetch, headers?: RequestHeaders): TokenClient {
  const rest = new PostgrestClient(`${access.url.replace(/\/+$/, '')}/rest/v1`, {
    headers: { ...headers, apikey: access.publishableKey },
    // We repeat requests ourselves, in one place for each cause. The library's own repeats would multiply these.
    retry: false,
    async fetch(address, init) {
      const token = await access.accessToken()
      const sent = new Headers(init?.headers)
      if (token) sent.set('authorization', `Bearer ${token}`)
      const request = { ...init, headers: Object.fromEntries(sent) }
      return withErrorRecord(await sendOrTellOffline(() => send(address, request)))
    },
  })
  return { access, schema: (name) => adaptedSchema(rest.schema(name) as unknown as SchemaClient) }
}

/** The request, its address or its head was too large. Such a refusal comes from in front of the database, without words. */
const TOO_LARGE_STATUSES = [413, 414, 431]
const TOO_LARGE = {
  code: '54000',
  message: 'That was too much for one request.',
  details: null,
  hint: 'Ask for less at once.',
}

/** The library takes some refusals for successes: a 404 with no body or a list, any status with the body `null`. */
async function withErrorRecord(response: Response): Promise<Response> {
  if (response.ok) return response
  const text = await response.text()
  if (TOO_LARGE_STATUSES.includes(response.status) && !isRecord(parseJson(text))) {
    return new Response(JSON.stringify(TOO_LARGE), response)
  }
  return new Response(isRecord(parseJson(text)) ? text : JSON.stringify({ message: text }), response)
}

function adaptedSchema(schema: SchemaClient): SchemaClient {
  return {
    from: (name) => withEachRequest(schema.from(encodeURIComponent(name)), adaptedRequest),
    rpc(name, args = {}, options = {}) {
      const inAddress = options.get ? argumentsInAddress(args) : undefined
      const get = inAddress !== undefined
      return adaptedRequest(schema.rpc(encodeURIComponent(name), inAddress ?? args, { ...options, get }))
    },
  }
}

/** The builder's methods return the builder itself, so what is replaced here holds for the whole chain. */
function adaptedRequest(request: RestRequest): RestRequest {
  const send = request.then.bind(request)
  const then: RestRequest['then'] = (settle, fail) => send(asWireAnswer).then(settle, fail)
  const collectionFilter = (operator: string) => (column: string, value: unknown) => {
    if (Array.isArray(value)) return request.filter(column, operator, arrayText(value))
    return request.filter(column, operator, typeof value === 'string' ? value : JSON.stringify(value))
  }
  return Object.assign(request, {
    then,
    // The library's own do not escape the items of a list, so one value could pass for several.
    contains: collectionFilter('cs'),
    containedBy: collectionFilter('cd'),
    overlaps: collectionFilter('ov'),
    in: (column: string, values: readonly FilterValue[]) =>
      request.filter(column, 'in', `(${[...new Set(values)].map(listItem)})`),
  })
}

/** An error that is not PostgREST's own comes with fields missing. */
function asWireAnswer({ data, error, count, status, statusText }: WireAnswer): WireAnswer {
  const { message = null, details = null, hint = null, code = '' } = error ?? {}
  return { data, error: error && { ...error, message, details, hint, code }, count, status, statusText }
}
