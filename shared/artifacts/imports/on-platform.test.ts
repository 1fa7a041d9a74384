import { createOrvekTransport } from '@quendal/backend/transport'
import { personDb } from '@quendal/data/testing/on-platform'
import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ask, ServiceSilent } from './ask'
import { importDoors } from './import-doors'
import { BegunImport } from './tasks/begun-import'
import { importTasks, type TasksToImport } from './tasks/import-tasks'
import { type ImportTarget, listProjects } from './tasks/project-place'
import type { TaskTreeItem } from './tasks/task-tree'
import { createTranscriptRecord, type TranscriptsHost } from './transcript/transcript-record'

const platform = await sharedPlatform()
const { ada } = DEMO_PEOPLE
const { harbor, northwind } = DEMO_ORGANIZATIONS

async function hostIn(organization: string | null) {
  const { access_token } = await platform.control.session(ada)
  const { client } = await personDb(platform, ada)
  const credentials = { kind: 'scoped', token: access_token } as const
  const transport = createOrvekTransport({ baseUrl: platform.settings.chat, credentials, fetchImpl: platform.fetch })
  const page = { client, transport, userId: ada.id, organizationId: () => organization }
  const load = importDoors(() => page).tasksHost()
  return (await load?.()) as TasksToImport['host'] & TranscriptsHost
}
const host = await hostIn(harbor.id)

const ITEMS: readonly TaskTreeItem[] = [
  {
    ...{ id: 's', title: 'Spring', type: 'section' },
    children: [
      { id: 'a', title: ' Dig ', checked: true, children: [{ id: 'a1', title: 'Deep', checked: true }] },
      { id: 'b', title: 'Fill' },
    ],
  },
]

function importOf(target: ImportTarget, more: Partial<TasksToImport> = {}) {
  const begun = new BegunImport(target)
  const wanted: TasksToImport = {
    ...{ host, items: ITEMS, leftOut: new Set(), begun, patience: {} },
    isDone: ({ checked }) => checked === true,
    person: new AbortController().signal,
    onCreated() {},
    ...more,
  }
  return { begun, run: () => importTasks(wanted) }
}

const storedTasks = (project: string) =>
  platform.control.sql(
    `select t.title, t.status, parent.title as under from projects.tasks t join projects.projects p on p.id = t.project_id
      left join projects.tasks parent on parent.id = t.parent_task_id
    where p.name = $1 and p.organization_id = $2 order by t.title`,
    [project, harbor.id],
  )

const ALL = [
  { title: 'Deep', status: 'inbox', under: 'Dig' },
  { title: 'Dig', status: 'completed', under: null },
  { title: 'Fill', status: 'inbox', under: null },
]

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => vi.restoreAllMocks())

test('tasks go under each other into a new project, which can then be chosen', async () => {
  const told: number[] = []
  const { begun, run } = importOf({ kind: 'new', name: 'Quay' }, { onCreated: (count) => told.push(count) })
  expect(await run()).toEqual({ created: 3, missed: 0, organizationRefused: false })
  expect(told).toEqual([1, 2, 3])
  expect(await storedTasks('Quay')).toEqual(ALL)
  const [newest] = await listProjects(host.db)
  expect(newest).toEqual({ id: begun.place?.projectId, name: 'Quay', organizationId: harbor.id })
})

test('in an application only the projects of its organization are offered', async () => {
  const homes = async (home?: string) => new Set((await listProjects(host.db, home)).map((one) => one.organizationId))
  expect(await homes()).toContain(northwind.id)
  expect(await homes(harbor.id)).toEqual(new Set([harbor.id]))
})

test('an import that broke off goes on, and nothing comes twice', async () => {
  const { run } = importOf({ kind: 'new', name: 'Dike' })
  // The task is stored, but nobody hears of it.
  await platform.control.addFault({ path: '/actions/task.create', answer: { kind: 'cut', when: 'after' } })
  expect(await run()).toMatchObject({ created: 1, missed: 2, error: expect.any(String) })
  expect(await run()).toEqual({ created: 2, missed: 0, organizationRefused: false })
  expect(await storedTasks('Dike')).toEqual(ALL)
})

test('the organization has one project for drafts', async () => {
  const [first, second] = [importOf({ kind: 'draft' }), importOf({ kind: 'draft' })]
  await first.run()
  await second.run()
  expect(second.begun.place).toEqual(first.begun.place)
  const existing = importOf({ kind: 'existing', projectId: first.begun.place?.projectId ?? '' })
  await existing.run()
  expect(existing.begun.place).toEqual(first.begun.place)
})

test('without an organization nothing is made, and the reason is told', async () => {
  const { run } = importOf({ kind: 'draft' }, { host: await hostIn(null) })
  expect(await run()).toEqual({
    created: 0,
    missed: 3,
    organizationRefused: true,
    error: expect.stringContaining('no organization is active'),
  })
})

test('when another person signs in, nothing more is written', async () => {
  const person = new AbortController()
  const { run } = importOf(
    { kind: 'new', name: 'Left' },
    { person: person.signal, onCreated: () => person.abort(new Error('gone')) },
  )
  await expect(run()).rejects.toThrow('gone')
  expect(await storedTasks('Left')).toHaveLength(1)
})

test('a silent service can be given up, but not before', async () => {
  vi.useFakeTimers()
  try {
    const stopping = new AbortController()
    const onSilence = vi.fn()
    const answer = ask(new Promise(() => {}), { stop: stopping.signal, onSilence })
    await vi.advanceTimersByTimeAsync(30_000)
    expect(onSilence).toHaveBeenCalledExactlyOnceWith(true)
    stopping.abort()
    await expect(answer).rejects.toBeInstanceOf(ServiceSilent)
  } finally {
    vi.useRealTimers()
  }
})

test('a transcript is stored once, with what can be counted of it', async () => {
  const segment = (speaker: string, seconds: number) => ({
    ...{ id: `segment-${seconds}`, timecode: '0:05', seconds, text: ' two  words ' },
    ...(speaker && { speaker }),
  })
  const transcript = {
    ...{ id: crypto.randomUUID(), title: '', description: '', folderName: '', sourceType: '' },
    segments: [segment('A', 0), segment('B', 5), segment('A', 9), segment('', 12)],
  }
  const row = await createTranscriptRecord(host, transcript)
  expect(row).toMatchObject({
    title: 'New Transcript',
    description: '',
    segments: transcript.segments,
    metadata: { duration: 12, wordCount: 8, segmentCount: 4, speakers: ['A', 'B'] },
    source_type: 'other',
    tags: [],
    folder_name: 'Transcripts',
    organization_id: harbor.id,
    created_by: ada.id,
  })
  const unseen = { ...transcript, id: crypto.randomUUID(), title: `Call${unseenTwins(' about salaries')}` }
  expect(await createTranscriptRecord(host, unseen)).toMatchObject({ title: 'Call' })
  expect(await createTranscriptRecord(host, transcript)).toEqual(row)
  await expect(createTranscriptRecord(await hostIn(null), transcript)).rejects.toThrow('no organization is active')
})
