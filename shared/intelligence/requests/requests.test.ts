import { bindOrganizationGate, bindPageViewer } from '@quendal/backend/page-bindings'
import type { OrvekTransport, TransportRequest } from '@quendal/backend/transport'
import { afterEach, expect, test, vi } from 'vitest'
import {
  cancelRun,
  continueConversation,
  mandateInputChoices,
  resumeConversation,
  retryRunNow,
  startAgentRun,
  startMandateRun,
  startManualRun,
  transportForOrganization,
  withdrawTurn,
} from '.'

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'

async function sentBy(work: (transport: OrvekTransport) => Promise<unknown>) {
  const sent: [string, TransportRequest | undefined][] = []
  const organization = () => ORG
  const fetch: OrvekTransport['fetch'] = async (path, request) => {
    sent.push([path, request])
    return Response.json({})
  }
  await work({ organization, fetch })
  const [[path, request] = ['', undefined]] = sent
  return { path, body: typeof request?.body === 'string' ? JSON.parse(request.body) : undefined }
}

test.each<[string, (transport: OrvekTransport) => Promise<unknown>, string, unknown]>([
  [
    'an agent',
    (to) => startAgentRun(to, 'a/b', { organization_id: '' }),
    '/ai/agents/a%2Fb',
    { organization_id: ORG, stream: true },
  ],
  [
    'a manual run',
    (to) => startManualRun(to, { organization_id: 'o' }),
    '/ai/manual',
    { organization_id: 'o', stream: true },
  ],
  [
    'a further turn',
    (to) => continueConversation(to, 'c', { user_input: 'a' }),
    '/ai/conversations/c',
    { user_input: 'a', stream: true },
  ],
  ['a resume', (to) => resumeConversation(to, 'c'), '/ai/conversations/c/resume', {}],
  ['a cancel', (to) => cancelRun(to, 'r', { mode: 'cancel', seenSeq: 42 }), '/ai/cancel/r?seen_seq=42', undefined],
  [
    'an interrupt',
    (to) => cancelRun(to, 'r', { mode: 'interrupt', seenSeq: 0 }),
    '/ai/cancel/r?mode=interrupt&seen_seq=0',
    undefined,
  ],
  ['a retry', (to) => retryRunNow(to, 'r'), '/ai/retry-now/r', undefined],
  ['a withdrawal', (to) => withdrawTurn(to, 'c', 'r'), '/cx/conversations/c/turns/r/withdraw', undefined],
])('%s', async (_, work, path, body) => expect(await sentBy(work)).toEqual({ path, body }))

test('an id that would lead to another operation is refused', async () => {
  const fetch = vi.fn()
  await expect(cancelRun({ fetch }, '..')).rejects.toThrow('".." cannot be part of a path')
  expect(fetch).not.toHaveBeenCalled()
})

test('a transport for an organization keeps the other headers and shows nothing else of the first', async () => {
  const fetch = vi.fn()
  const transport = { fetch, organization: () => ORG }
  expect(transportForOrganization(transport, '')).toBe(transport)
  const bound = transportForOrganization(transport, 'o')
  await bound.fetch('/ai', { method: 'POST', headers: { 'X-Organization-Id': 'x', a: 'b' } })
  expect(fetch).toHaveBeenCalledWith('/ai', { method: 'POST', headers: { 'X-Organization-Id': 'o', a: 'b' } })
  expect(Object.keys(bound)).toEqual(['fetch'])
})

afterEach(() => {
  mandateInputChoices().choices.clear()
  vi.restoreAllMocks()
})

const choose = (subject: Record<string, unknown>) =>
  mandateInputChoices().choices.set('__proto__', { subject, withheld: ['notes'], manual: { due: 'today' } })
const startAbout = async (variables: object) =>
  (await sentBy((to) => startMandateRun(to, '__proto__', { variables }))).body.input_choices

test('values typed by hand go only with a run about the same subject', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  choose({ task: { id: 1 } })
  expect(await startAbout({ task: { id: 1 }, more: 2 })).toEqual({ withheld: ['notes'], manual: { due: 'today' } })
  expect(warned).not.toHaveBeenCalled()
  expect(await startAbout({ task: { id: 2 } })).toEqual({ withheld: ['notes'], manual: {} })
  expect(warned.mock.calls).toEqual([
    [
      '[mandate-input-choices] "__proto__": values typed by hand for {"task":{"id":1}} were not sent: this run is about another subject.',
    ],
  ])
  choose({ constructor: {} })
  expect((await startAbout({})).manual).toEqual({})
})

test('the choices go with the person who made them', async () => {
  const viewer = { id: 'ada' as string | null }
  bindPageViewer({ userId: () => viewer.id, hasSession: () => viewer.id !== null })
  bindOrganizationGate({ activeId: () => 'o' })
  choose({})
  const heard = vi.fn()
  mandateInputChoices().listeners.add(heard)
  const { revision } = mandateInputChoices()
  viewer.id = null
  expect(mandateInputChoices()).toMatchObject({ revision: revision + 1, owner: { person: null, session: false } })
  expect([mandateInputChoices().choices.size, heard.mock.calls.length]).toEqual([0, 0])
  await Promise.resolve()
  expect(heard).toHaveBeenCalledOnce()
})
