/*
 * Checks the transport and the classification of its failures against a fake fetch that records
 * what it was sent. The transport tests look at the address, at which headers win, and at what the
 * diagnostics hear. The last table feeds failures straight to `classifyTransportError`, without a
 * transport.
 */
import { AbortedError, ConnectTimeoutError, HttpError, OfflineError } from '@quendal/kit/net-errors'
import { expect, test, vi } from 'vitest'
import { OrganizationContextError } from './request-organization'
import { respondingWith } from './testing/fetches'
import { createOrvekTransport, type TransportOptions } from './transport'
import { classifyTransportError } from './transport-problem'
import { BackendApiError, OrvekApiError } from './wire'

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'
const OTHER = 'bbbbbbbb-0000-4000-8000-000000000002'

/**
 * Without given responses there is one empty 200, so a second request would fail with the fake's
 * own error. `options` is spread last, so a test could bring its own `fetchImpl`.
 */
const transportWith = (options: TransportOptions, ...responses: Response[]) => {
  const { fetchImpl, sent } = respondingWith(...(responses.length > 0 ? responses : [new Response()]))
  return { transport: createOrvekTransport({ fetchImpl, ...options }), sent }
}

/**
 * Looks at the first request alone and gives undefined when nothing was sent.
 */
const headersOf = (sent: readonly RequestInit[]) => sent[0]?.headers

// Covers both wrong cases, no address and two. The check throws while the transport is being
// created, before any fetch.
test.each([{}, { baseUrl: 'https://a.test', resolveTarget: () => ({ baseUrl: 'https://b.test' }) }])(
  'a transport has exactly one address: %j',
  (options) => expect(() => createOrvekTransport(options)).toThrow('exactly one of `baseUrl` or `resolveTarget`'),
)

test("a target's headers replace the caller's and the credential's", async () => {
  // The content type is the exception to the policy's rule: the JSON body decides it, so
  // "text/plain" must not arrive. The lower-case "authorization" has to replace the bearer token
  // of the credential, and "X-Way" the caller's "x-way", despite the different spelling.
  const policyHeaders = { 'Content-Type': 'text/plain', authorization: 'Policy', 'X-Way': 'local' }
  const { transport, sent } = transportWith({
    resolveTarget: async () => ({ baseUrl: 'https://mine.test/', policyHeaders }),
    credentials: { kind: 'scoped', token: 't' },
    organizationId: ORG,
  })
  await transport.fetch('/ai', { method: 'POST', body: {}, headers: { 'x-way': 'other' } })
  expect([sent[0]?.url, headersOf(sent)]).toEqual([
    'https://mine.test/ai',
    { 'Content-Type': 'application/json', authorization: 'Policy', 'X-Way': 'local', 'X-Organization-Id': ORG },
  ])
})

// The columns are the transport's organization, the call's headers, the policy's headers, and then
// either the headers sent or the message of the refusal. An id named by the call wins over both
// others and is put in lower case. Without the option, "any" passes unchecked under the caller's
// spelling. An empty option still counts as given, so it demands an organization.
test.each<[string | undefined, Record<string, string>, Record<string, string>, unknown]>([
  [ORG, { 'x-organization-id': ORG.toUpperCase() }, {}, { 'X-Organization-Id': ORG }],
  [ORG, { 'x-organization-id': OTHER }, { 'X-Organization-Id': ORG }, { 'X-Organization-Id': OTHER }],
  [undefined, { 'x-organization-id': 'any' }, {}, { 'x-organization-id': 'any' }],
  [ORG, {}, { 'X-Organization-Id': OTHER }, 'X-Organization-Id must match the request context organization.'],
  [ORG, { 'X-Organization-Id': 'any' }, {}, 'The selected organization ID is invalid.'],
  ['', {}, {}, 'Select an organization before sending this request.'],
])(
  'with organization %j, a call that names %j under the policy %j',
  async (organizationId, headers, policy, expected) => {
    const { transport, sent } = transportWith({
      resolveTarget: () => ({ baseUrl: 'https://a.test', policyHeaders: policy }),
      ...(organizationId !== undefined && { organizationId }),
    })
    // Success becomes undefined and a refusal becomes its message, so one comparison below serves
    // both kinds of row.
    const refused = await transport.fetch('/ai', { headers }).then(
      () => undefined,
      (failure: Error) => failure.message,
    )
    expect(refused ?? headersOf(sent)).toEqual(expected)
    // A refusal must come before the fetch, so the fake has recorded nothing.
    expect(sent).toHaveLength(refused ? 0 : 1)
  },
)

test('diagnostics hear of each request and problem, not of an expected status, and cannot fail a request', async () => {
  // Makes a new response at each call, because a body can be read just once.
  const refusal = () => Response.json({ code: 'gone', message: 'It is gone.' }, { status: 404 })
  const told: unknown[] = []
  // Keeps the broken sink's report out of the test output and lets it be counted.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { transport } = transportWith(
    {
      baseUrl: 'https://a.test',
      diagnostics: {
        onRequest: ({ path, channel }) => told.push([path, channel]),
        onError(problem) {
          told.push(problem)
          throw new Error('A broken sink')
        },
      },
    },
    refusal(),
    refusal(),
  )
  // The 404 is expected here, so `onRequest` hears of the call but `onError` does not.
  await transport.fetch('/one', { expectedErrorStatuses: [404] })
  const response = await transport.fetch('/two')
  // The diagnostics have read the body by now. This still works because they read a clone.
  expect(await response.json()).toMatchObject({ code: 'gone' })
  const serverDetail = { code: 'gone', message: 'It is gone.' }
  expect(told).toEqual([
    ['/one', 'default'],
    ['/two', 'default'],
    { type: 'validation_error', message: 'It is gone.', status: 404, code: 'gone', serverDetail },
  ])
  // The error thrown by the sink is logged once and does not reach the caller of `fetch`.
  expect(logged).toHaveBeenCalledOnce()
  logged.mockRestore()
})

const refusedWith = (status: number, serverDetail?: unknown) => new OrvekApiError({ status, path: '/ai', serverDetail })
const backendError = (detail: string, status?: number) =>
  new BackendApiError({ code: 'late', detail, userMessage: 'Later.', ...(status && { status }) })

// The columns are the failure, the type, a part of the message, and some further fields. Fields
// not named in a row are not checked. A bare "HTTP 429" is replaced by a sentence, whereas "We are
// full." from the server is kept.
test.each<[unknown, string, string, object]>([
  [new OrganizationContextError('organization_context_required', 'Choose.'), 'validation_error', 'Choose.', {}],
  [new DOMException('x', 'AbortError'), 'abort_error', 'Request was canceled.', {}],
  [new AbortedError(), 'abort_error', 'Request was aborted', {}],
  [refusedWith(404), 'validation_error', 'The server has nothing at that address.', { status: 404 }],
  [refusedWith(502, { code: 'full', message: 'We are full.' }), 'http_error', 'We are full.', { code: 'full' }],
  [backendError('It was late', 503), 'network_error', 'It was late', { status: 503, code: 'late' }],
  [backendError('HTTP 429', 429), 'network_error', 'The server is rate-limiting', {}],
  [backendError(''), 'network_error', 'Later.', {}],
  [new HttpError(500, 'HTTP 500'), 'http_error', 'The server failed while answering this', { status: 500 }],
  [new ConnectTimeoutError(5), 'network_error', 'Connection timed out after 5ms', {}],
  [new OfflineError(), 'network_error', 'Browser is offline', {}],
  [new Error('HTTP 502: Bad gateway'), 'http_error', 'Bad gateway', { status: 502 }],
  [new Error('Status 403'), 'validation_error', 'The server would not let this request through', { status: 403 }],
  [new Error('Something'), 'network_error', 'Something', {}],
  [{ message: 'No error' }, 'unknown', 'No error', {}],
])('%s is a problem for people', (failure, type, message, known) => {
  expect(classifyTransportError(failure)).toMatchObject({ type, message: expect.stringContaining(message), ...known })
})
