/*
 * Checks which action `createTask` runs, for which organization and with which arguments, and what
 * it returns on success, refusal or failure. `hostWith` builds a new host for each case around two
 * mocks: `run` receives the action, and `fetch` answers the read of a project through the real
 * database client. The tests then inspect the returned object and the recorded calls. Failures are
 * expected as returned values, not as rejections.
 */
import { tokenFor } from '@quendal/auth/testing/tokens'
import { ConnectTimeoutError } from '@quendal/kit/net-errors'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createDb } from '../connection/db'
import { createTokenClient } from '../rest/token-client'
import { LOST_WRITE_SENTENCE } from '../wire/lost-write'
import { ACTIONS_UNREACHABLE, type ActionRunner, createTask, type NewTask, type TaskHost } from '.'

const ROW = { id: 'task-1' }
const PROJECT = '00000000-0000-4000-8000-000000000001'

/**
 * `active: null` really means no active organization, since a destructuring default replaces only
 * `undefined`. `projectAnswer` is a function so that every fetch gets a new `Response`, whose body
 * can be read only once.
 */
function hostWith({ active = 'active-org' as string | null, projectAnswer = () => Response.json([]) } = {}) {
  const run = vi.fn<ActionRunner['run']>(async () => ({ row: ROW }))
  const fetch = vi.fn<typeof globalThis.fetch>(async () => projectAnswer())
  const client = createTokenClient({
    url: 'https://db.test',
    publishableKey: 'key',
    accessToken: () => tokenFor('ada'),
    fetch,
  })
  const host: TaskHost = {
    db: createDb({ client, organization: () => active }),
    person: () => 'ada',
    changes: () => ({ run }),
  }
  return { host, run, fetch }
}

// `void` matters: Vitest calls a function returned from `beforeEach` as cleanup, and the spy is
// itself a function.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => vi.restoreAllMocks())

// Empty metadata and origin `user` alone stay with `task.create`, while filled metadata, origin
// `ai` or a dedupe key lead to `task.create_from`. In the first row `created_by`, the empty
// `source_id` and the undefined `due` are dropped, but `status: null` is kept.
test.each([
  [
    { title: 'A', origin: 'user', metadata: {}, created_by: 'x', source_id: '', due: undefined, status: null },
    'task.create',
    { title: 'A', status: null },
  ],
  [{ title: 'A', metadata: { a: 1 } }, 'task.create_from', { title: 'A', metadata: { a: 1 }, provenance: {} }],
  [
    { title: 'A', origin: 'ai', source_url: 'u', source_id: null },
    'task.create_from',
    { title: 'A', provenance: { origin: 'ai', source_url: 'u' } },
  ],
  [
    { title: 'A', origin: 'user', dedupe_key: 'k' },
    'task.create_from',
    { title: 'A', provenance: { origin: 'user', dedupe_key: 'k' } },
  ],
])('%j runs %s', async (task, action, args) => {
  const { host, run } = hostWith()
  expect(await createTask(host, task)).toStrictEqual({ task: ROW, error: null, organizationRefused: false })
  // Comparing the whole call list also proves that the action ran once. The strict comparison
  // fails if `due` is passed on as an undefined key. The last argument differs between calls, so
  // only its type is checked.
  expect(run.mock.calls).toStrictEqual([[action, 'active-org', args, expect.any(String)]])
})

test('the task’s organization beats its project’s, which beats the host’s, which beats the active one', async () => {
  const { host, run, fetch } = hostWith({ projectAnswer: () => Response.json([{ organization_id: 'project-org' }]) })
  const naming = { ...host, organization: () => ({ organizationId: 'host-org', organizationFrom: 'the page' }) }
  // The task names its own organization, so its project is not read, though it has one. That
  // leaves the single fetch to the next call.
  await createTask(naming, { organization_id: 'own-org', project_id: PROJECT })
  // An empty `organization_id` counts as none, so the project's organization is used.
  await createTask(naming, { organization_id: '', project_id: PROJECT })
  await createTask(naming, {})
  expect(run.mock.calls.map(([, organization]) => organization)).toEqual(['own-org', 'project-org', 'host-org'])
  // Each call needs an operation id of its own; a repeated one would make this set smaller than
  // three.
  expect(new Set(run.mock.calls.map(([, , , operationId]) => operationId)).size).toBe(3)
  // One read, which an archived project answers too.
  expect(fetch.mock.calls.map(([url]) => String(url))).toEqual([expect.not.stringMatching(/deleted_at|archived/)])
})

// The queued answers are used in order. Fields of `detail` end up directly on the result, as
// `created` does, and the runner's error text is passed on unchanged.
test('what the runner returns beside the task is returned too, and so is its refusal', async () => {
  const { host, run } = hostWith()
  run.mockResolvedValueOnce({ row: ROW, runId: 'run-1', detail: { created: false } })
  run.mockResolvedValueOnce({ row: null, error: 'That project is closed.' })
  expect(await createTask(host, {})).toMatchObject({ task: ROW, runId: 'run-1', created: false })
  expect(await createTask(host, {})).toEqual({
    task: null,
    error: 'That project is closed.',
    organizationRefused: false,
  })
})

// `organizationRefused` is true here, whereas a refusal by the runner leaves it false.
test('without an organization the refusal is told in its own words', async () => {
  expect(await createTask(hostWith({ active: null }).host, {})).toEqual({
    task: null,
    error:
      'tasks: no organization is active, so there is nowhere to save this. Choose the organization you are working in.',
    organizationRefused: true,
  })
})

// The first three failures leave open whether the write arrived, so they share the lost-write
// sentence. A 401 is a definite answer, and a plain `Error` is not taken for a network failure, so
// both say that nothing was saved.
test.each([
  ['a cut connection', new TypeError('Load failed'), LOST_WRITE_SENTENCE],
  ['a silent network', new ConnectTimeoutError(15_000), LOST_WRITE_SENTENCE],
  ['a gateway that gave up', Object.assign(new Error('HTTP 504'), { status: 504 }), LOST_WRITE_SENTENCE],
  ['a refusal', Object.assign(new Error('HTTP 401'), { status: 401 }), 'The task was not saved.'],
  ['a fault of the page', new Error('broken'), 'The task was not saved.'],
])('a task whose answer was lost may have been saved: %s', async (_, failure, error) => {
  const { host, run } = hostWith()
  run.mockRejectedValueOnce(failure)
  expect(await createTask(host, {})).toMatchObject({ task: null, error })
})

// These failures come before the action is run. An explicit `changes: undefined` replaces the
// host's runner when spread over it.
test.each<[string, Partial<TaskHost>, NewTask, string]>([
  ['no runner', { changes: undefined }, {}, ACTIONS_UNREACHABLE],
  ['a runner that cannot be loaded', { changes: () => Promise.reject(new Error('chunk')) }, {}, ACTIONS_UNREACHABLE],
  ['nobody signed in', { person: () => Promise.reject(new Error('nobody')) }, {}, 'The task was not saved.'],
  ['a project that cannot be read', {}, { project_id: PROJECT }, 'The task was not saved.'],
])('with %s nothing is run', async (_, changes, task, error) => {
  // Only the last row has a `project_id`, so only it meets this 403. It must not fall back to
  // `active-org`, which would save the task under an organization that may not be the project's.
  const { host, run } = hostWith({
    projectAnswer: () => Response.json({ code: '42501', message: 'no' }, { status: 403 }),
  })
  expect(await createTask({ ...host, ...changes }, task)).toEqual({ task: null, error, organizationRefused: false })
  expect(run).not.toHaveBeenCalled()
})
