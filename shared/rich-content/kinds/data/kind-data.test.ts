/*
 * Tests the ground that kind reads stand on: how errors are told apart, how keys are split, where
 * the client comes from, and who counts as a member. The host is global state, so it is made anew
 * before each test, and each test registers just the capabilities it is about.
 */
import { DatabaseError, DoorRefusedError } from '@quendal/data/connection/errors'
import type { BackendClient } from '@quendal/data/rest/client'
import { announceHostLoader, registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import {
  chunkKindKeys,
  getKindDataClient,
  isAccessRefusalError,
  isMemberReader,
  KindDataSourceMissingError,
  kindDataDb,
  kindReadErrorCode,
} from './'

beforeEach(freshHost)

/**
 * A bare stub is enough, because the tests compare clients and connections but never read through
 * them.
 */
const client = { schema: () => ({}) } as unknown as BackendClient
const databaseError = (code: string, message = 'No.') =>
  new DatabaseError('read content_ir.kind_definition', { code, message, details: null, hint: null })

// An explicit refused flag outweighs code and message, as the fourth row shows. Without one, the
// code 42501 or the words "permission denied" in any letter case decide. A door that asks for a
// session isn't an access refusal here.
test.for([
  [databaseError('42501'), true],
  [databaseError('PGRST100', 'PERMISSION DENIED for table kind_definition'), true],
  [databaseError('57014'), false],
  [{ refused: false, code: '42501', message: 'permission denied' }, false],
  [{ refused: true }, true],
  [new DoorRefusedError('read', 'needs a session', { signedOut: true }), false],
  ['permission denied', true],
  [null, false],
] as const)('%s: refused is %s', ([error, refused]) => {
  expect(isAccessRefusalError(error)).toBe(refused)
})

test('the code of a database error is that of its cause', () => {
  // A code that isn't a text, such as 5, counts as none.
  expect([databaseError('42501'), { code: 'x' }, { code: 5 }, 'text'].map(kindReadErrorCode)).toEqual([
    '42501',
    'x',
    undefined,
    undefined,
  ])
})

test('keys are read by the hundred', () => {
  const keys = Array.from({ length: 250 }, (_, index) => index)
  expect(chunkKindKeys(keys).map(({ length }) => length)).toEqual([100, 100, 50])
  // Joined again, the parts give the same keys in the same order; no keys make no parts, and so no
  // read.
  expect({ all: chunkKindKeys(keys).flat(), none: chunkKindKeys([]) }).toEqual({ all: keys, none: [] })
})

test('a host that is still loading is waited for; each client has one connection', async () => {
  announceHostLoader({ load: async () => void registerKindHost({ kindDataClient: () => client }) })
  expect(await getKindDataClient()).toBe(client)
  // Compares identity: a second call must hand back the same connection, not an equal one.
  expect(await kindDataDb()).toBe(await kindDataDb())
  expect((await kindDataDb()).activeOrganization()).toBeNull()

  // A fresh host has neither client nor loader, so there is nothing to wait for and the call
  // rejects.
  freshHost()
  await expect(kindDataDb()).rejects.toThrow(KindDataSourceMissingError)
})

const viewer = (id: string | null) => ({ kindViewer: { actorId: () => id } })
const SIGNED_IN = { sessionReady: { hasSession: () => true, whenSessionReady: () => () => {} } }

// Only a viewer who is known to be nobody, with no session either, counts as a visitor. A host
// that names no viewer at all is taken as a member's.
test.for([
  ['nobody is named', {}, true],
  ['a person is', viewer('ada'), true],
  ['a visitor is', viewer(null), false],
  ['a visitor is, but there is a session', { ...viewer(null), ...SIGNED_IN }, true],
] as const)('where %s, who reads counts as a member or not', ([, capabilities, isMember]) => {
  registerKindHost(capabilities)
  expect(isMemberReader()).toBe(isMember)
})
