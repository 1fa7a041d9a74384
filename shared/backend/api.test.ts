/*
 * Tests the backend API from the address and headers of a request to the decoding of its answer,
 * with a fake fetch in place of the network. Most tests build an API with client(), make a call
 * and compare what `sent` recorded. The later groups cover retries while a deployment drains,
 * timed with a fake clock, and the same API laid over a transport that brings its own address,
 * credentials and organization.
 */
import { OfflineError } from '@quendal/kit/net-errors'
import { afterEach, describe, expect, test, vi } from 'vitest'
import {
  type ApiOptions,
  apiOverTransport,
  type BackendOperation,
  type Credential,
  createApi,
  credentialToHeaders,
  withOrganizationHeader,
} from '.'
import { outcomeOf, respondingWith } from './testing/fetches'
import { createOrvekTransport } from './transport'

/**
 * Both ids contain letters, so upper-casing one really changes it and the tests can show that case
 * is ignored.
 */
const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'
const OTHER = 'bbbbbbbb-0000-4000-8000-000000000002'

/**
 * A complete operation by default, so that a test names only the fields it is about.
 */
const operation = (more: Partial<BackendOperation> = {}): BackendOperation => ({
  n: 'runs.start',
  m: 'POST',
  p: '/runs',
  d: 'agents',
  a: 'user',
  o: 'optional',
  ...more,
})

/**
 * Without responses of its own a test gets one empty JSON answer. The two slashes ending the base
 * address must not show up in the addresses expected below. `options` comes last and can replace
 * any default.
 */
function client(options: ApiOptions = {}, ...responses: (Response | Error)[]) {
  const { fetchImpl, sent } = respondingWith(...(responses.length > 0 ? responses : [Response.json({})]))
  return { api: createApi({ baseUrls: { agents: 'https://backend.test//' }, fetchImpl, ...options }), sent }
}

// Needed because the drain tests replace the clock and a transport test replaces XMLHttpRequest;
// either would otherwise leak into later tests.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each<[Credential | null, object]>([
  [null, {}],
  [{ kind: 'guest', fingerprintId: 'f' }, { 'X-Fingerprint-ID': 'f' }],
  [{ kind: 'scoped', token: 't' }, { Authorization: 'Bearer t' }],
  [{ kind: 'service', secret: 's', secretHeader: 'authorization' }, { Authorization: 'Bearer s' }],
  [
    { kind: 'service', secret: 's', secretHeader: 'X-Key', actingUserId: 'u' },
    { 'X-Key': 's', 'X-Orvek-User-Id': 'u' },
  ],
  [{ kind: 'api_key', apiKey: 'ov_1' }, { Authorization: 'Bearer ov_1' }],
])('%j is sent as %j', (credential, headers) => expect(credentialToHeaders(credential)).toEqual(headers))

test('a key without the prefix is refused, and not shown', () => {
  // The lookahead fails the test if the key turns up anywhere after the function's name in the
  // message.
  expect(() => credentialToHeaders({ kind: 'api_key', apiKey: 'hunter2' })).toThrow(/^credentialToHeaders(?!.*hunter2)/)
})

describe('the address', () => {
  const withPath = operation({ p: '/runs/{id}/stop' })

  test('parameters are encoded', () => {
    // One value of each kind: a null inside a list and an undefined vanish, the object becomes
    // JSON before it is encoded, and false is still sent.
    const query = { ids: [1, null, 2], none: undefined, where: { a: 'b&c' }, on: false }
    expect(client().api.url(withPath, { path: { id: 'a/b' }, query })).toBe(
      'https://backend.test/runs/a%2Fb/stop?ids=1&ids=2&where=%7B%22a%22%3A%22b%26c%22%7D&on=false',
    )
  })

  test.each([
    ['', 'Missing path parameter "id" for /runs/{id}/stop'],
    ['.', 'cannot be "." or ".."'],
    ['..', 'cannot be "." or ".."'],
  ])('the path parameter "%s" is refused before anything is sent', async (id, words) => {
    const { api, sent } = client()
    await expect(api.call(withPath, { path: { id } })).rejects.toThrow(words)
    expect(sent).toEqual([])
  })
})

test('headers are merged, reserved ones dropped, and the request id and organization set last', async () => {
  const onRequest = vi.fn()
  const { api, sent } = client({ organizationId: () => ORG, headers: async () => ({ a: '1', b: '1' }), onRequest })
  // Each header tests a rule: `B` replaces the client's `b` despite the case, the capture header
  // is dropped, and the caller's request id and organization give way to `r1` and ORG.
  const headers = { B: '2', 'X-Orvek-Client-Capture': '1', 'x-request-id': 'mine', 'x-organization-id': OTHER }
  await api.send(operation({ s: 'sse' }), {}, { headers, requestId: 'r1', keepalive: true })
  expect(sent[0]?.headers).toEqual({
    Accept: 'text/event-stream',
    a: '1',
    B: '2',
    'X-Request-Id': 'r1',
    'X-Organization-Id': ORG,
  })
  expect(sent[0]?.keepalive).toBe(true)
  expect(onRequest).toHaveBeenCalledWith({
    operation: 'runs.start',
    method: 'POST',
    url: 'https://backend.test/runs',
    requestId: 'r1',
    deployment: 'agents',
  })
})

describe('the organization', () => {
  const guest: Credential = { kind: 'guest', fingerprintId: 'f' }

  // The last column is the organization header that was sent, null if the request went without
  // one, or the code of the failure. A blank id counts as none, and a padded upper-case one is
  // trimmed and lowered. Neither a guest credential nor `a: 'public'` excuses a missing
  // organization by itself; the two together do.
  test.each<[Partial<BackendOperation>, ApiOptions, string | null]>([
    [{ o: 'exempt' }, { organizationId: ORG }, null],
    [{ o: 'optional' }, { organizationId: ' ' }, null],
    [{ o: 'required' }, { organizationId: ` ${ORG.toUpperCase()} ` }, ORG],
    [{ o: 'required' }, { organizationId: '  ' }, 'organization_context_required'],
    [{ o: 'required' }, { organizationId: 'abc' }, 'organization_context_invalid'],
    [{ o: 'required', a: 'public' }, { credentials: guest }, null],
    [{ o: 'required', a: 'public' }, {}, 'organization_context_required'],
    [{ o: 'required' }, { credentials: guest }, 'organization_context_required'],
  ])('%j with %j gives %s', async (rule, options, outcome) => {
    const { api, sent } = client(options)
    const header = () => new Headers(sent[0]?.headers).get('x-organization-id')
    // Success and failure end in one value, so a single table can hold both.
    expect(await api.send(operation(rule)).then(header, (failure) => failure.code)).toBe(outcome)
  })

  test('is waited for, and written where the operation wants it', async () => {
    // Null until awaitOrganization has run, so the first request can only carry ORG if the API
    // waited for it.
    let known: string | null = null
    const awaitOrganization = async () => {
      known = ORG
    }
    const { api, sent } = client({ organizationId: () => known, awaitOrganization }, new Response(), new Response())
    // With a list as the body, the id goes into the query and the body stays `[1]`.
    await api.send(operation({ w: 'bq' }), { body: [1] })
    // A blank id in the body is filled in rather than taken as a conflict, and the organization
    // given for this call wins over the client's ORG.
    await api.send(operation({ w: 'b' }), { body: { organization_id: ' ' } }, { organizationId: OTHER })
    expect(sent).toMatchObject([
      { url: `https://backend.test/runs?organization_id=${ORG}`, body: '[1]' },
      { url: 'https://backend.test/runs', body: `{"organization_id":"${OTHER}"}` },
    ])
    // An id that names a different organization is refused, not overwritten.
    await expect(api.send(operation({ w: 'q' }), { query: { organization_id: OTHER } })).rejects.toThrow(
      'Request query organization_id must match the request context organization.',
    )
  })

  test('a caller’s own header must name the same one', () => {
    // The same id in another case is accepted, and one header is left, in the standard spelling.
    expect(withOrganizationHeader({ 'x-organization-id': ORG.toUpperCase() }, ORG)).toEqual({
      'X-Organization-Id': ORG,
    })
    expect(() => withOrganizationHeader({ 'x-organization-id': OTHER }, ORG)).toThrow('X-Organization-Id must match')
  })
})

// The type decides, but not alone: plain text that parses as JSON comes back parsed, while SVG
// stays text. The PDF's type has capitals and a parameter and still gives bytes, 65 and 66 for
// "AB". The 204 row has a null body because Response allows no other.
test.each([
  [200, 'application/problem+json', '{"a":1}', { a: 1 }],
  [200, 'text/plain', '[1]', [1]],
  [200, 'image/svg+xml', '<svg/>', '<svg/>'],
  [200, 'Application/PDF; v=1', 'AB', new Uint8Array([65, 66])],
  [204, 'application/json', null, undefined],
])('a response of %i as %s is decoded', async (status, type, body, decoded) => {
  const { api } = client({}, new Response(body, { status, headers: { 'content-type': type } }))
  expect(await api.call(operation())).toEqual(decoded)
})

test('a response that is not ok is thrown with what the server said', async () => {
  const said = { code: 'run_in_flight', message: 'A run is under way.' }
  const { api } = client({}, Response.json(said, { status: 409 }))
  // The path on the error has its parameter filled in but leaves out the query. The server's code
  // and message appear both on the error itself and in `serverDetail`.
  await expect(api.call(operation({ p: '/runs/{id}' }), { path: { id: 7 }, query: { a: 1 } })).rejects.toMatchObject({
    name: 'OrvekApiError',
    status: 409,
    path: '/runs/7',
    serverDetail: said,
    ...said,
  })
})

describe('while a deployment drains', () => {
  // Without an argument the spread adds nothing and the header is absent. "0" is a non-empty
  // string, so it is sent.
  const draining = (retryAfter?: string) =>
    new Response('busy', {
      status: 503,
      headers: { 'X-Orvek-Drain': 'deployment', ...(retryAfter && { 'Retry-After': retryAfter }) },
    })

  // The numbers are the seconds at which requests went out. In the first row 60 is cut to 15, 0
  // raised to 1, and a missing or unreadable value taken as 3: 0, 15, 16, 19, 22. Being offline
  // after a drain answer is retried after 1 and then 2 seconds. In the last row the retry at 2
  // seconds still goes out despite the limit of 1.5, and the call then ends with the drain error,
  // not the offline one.
  test.each<[string, (Response | Error)[], number | undefined, unknown, number[]]>([
    [
      'waits as told, within bounds',
      [draining('60'), draining('0'), draining(), draining('soon'), Response.json(1)],
      undefined,
      1,
      [0, 15, 16, 19, 22],
    ],
    [
      'bears being offline in between',
      [draining('1'), new OfflineError(), new OfflineError(), Response.json(1)],
      undefined,
      1,
      [0, 1, 2, 4],
    ],
    ['does not wait when offline from the start', [new OfflineError()], undefined, 'OfflineError', [0]],
    ['ends with the last drain answer', [draining('2'), new OfflineError()], 1500, 'OrvekApiError', [0, 2]],
  ])('a call %s', async (_, responses, maxWaitMs, outcome, seconds) => {
    // Starting the clock at 0 makes each recorded time the time since the call.
    vi.useFakeTimers({ now: 0 })
    const { api, sent } = client({}, ...responses)
    expect(await outcomeOf(api.call(operation(), {}, { drain: { maxWaitMs } }))).toBe(outcome)
    expect(sent.map(({ at }) => at / 1000)).toEqual(seconds)
    // All attempts of one call share a request id.
    expect(new Set(sent.map(({ headers }) => new Headers(headers).get('x-request-id'))).size).toBe(1)
  })
})

describe('over a transport', () => {
  function overTransport(organizationId: string | null, ...responses: (Response | Error)[]) {
    const { fetchImpl, sent } = respondingWith(...responses)
    const credentials: Credential = { kind: 'user', accessToken: 't' }
    const transport = createOrvekTransport({
      baseUrl: 'https://backend.test/v1',
      credentials,
      organizationId,
      fetchImpl,
    })
    return { api: apiOverTransport(transport, null), sent }
  }

  test('the transport adds the address, the person and the working organization', async () => {
    const { api, sent } = overTransport(ORG, Response.json(1), Response.json(2))
    const onUploadProgress = vi.fn()
    // This empty class could not send anything, so the call succeeds only if the upload goes
    // through the transport's fetch even though progress is asked for.
    vi.stubGlobal('XMLHttpRequest', class {})
    expect(await api.call(operation(), { body: { é: 1 }, query: { a: 1 } }, { onUploadProgress })).toBe(1)
    const { controller } = await api.send(operation(), {}, { organizationId: OTHER })
    expect(sent).toMatchObject([
      {
        url: 'https://backend.test/v1/runs?a=1',
        body: '{"é":1}',
        headers: { Authorization: 'Bearer t', 'X-Organization-Id': ORG },
      },
      { headers: { 'X-Organization-Id': OTHER } },
    ])
    // Progress counts bytes, not characters: `{"é":1}` has 7 characters, but "é" takes two bytes
    // in UTF-8, which makes 8.
    expect(onUploadProgress.mock.calls).toEqual([[{ loaded: 8, total: 8 }]])
    // The controller handed back with the response still governs the request, so aborting it
    // reaches the signal that fetch was given.
    controller.abort()
    expect(sent[1]?.signal?.aborted).toBe(true)
  })

  test('the transport’s failures come through as they are', async () => {
    await expect(overTransport(null).api.call(operation())).rejects.toMatchObject({
      code: 'organization_context_required',
    })
    await expect(overTransport(ORG, new OfflineError()).api.call(operation({ m: 'GET' }))).rejects.toBeInstanceOf(
      OfflineError,
    )
  })

  test('no path leads the person’s token to another host', async () => {
    const { fetchImpl, sent } = respondingWith(new Response())
    await createOrvekTransport({ baseUrl: 'https://backend.test', fetchImpl }).fetch('@elsewhere.test/')
    expect(new URL(sent[0]?.url ?? '').host).toBe('backend.test')
  })
})
