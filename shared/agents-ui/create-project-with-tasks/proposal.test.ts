/*
 * Tests the logic behind the card without drawing it: reading a proposal from loose data, choosing
 * among projects of the same name, and the timed lookup. Fake timers let a minute of lookups pass
 * at once.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { beforeEach, expect, test, vi } from 'vitest'
import { type CreatedProject, pickProject } from './find-created-project'
import { startLookupPass } from './lookup-pass'
import { readProjectProposal } from './proposal'

test('what has no name is no proposal', () => {
  expect(readProjectProposal({ name: ' ', slug: 'a' })).toBeNull()
  // Entries without a usable name vanish, at both levels. Subtasks that aren't a list leave the
  // field out instead of making it empty, and the number given as a start date becomes null.
  expect(
    readProjectProposal({
      name: ' Fair ',
      slug: ' ',
      start_date: 3,
      description: 'Zürich',
      tasks: [
        'x',
        null,
        { name: '' },
        { name: 'Book', subtasks: [{ name: 'Hall' }, {}, 4] },
        { name: 'Pack', subtasks: {} },
      ],
    }),
  ).toEqual({
    name: 'Fair',
    slug: null,
    description: 'Zürich',
    start_date: null,
    end_date: null,
    tasks: [
      { name: 'Book', description: null, subtasks: [{ name: 'Hall', description: null }] },
      { name: 'Pack', description: null },
    ],
  })
})

/**
 * Each title doubles as the task's id, since the choice of a project looks only at titles.
 */
const project = (id: string, ...titles: string[]): CreatedProject => ({
  id,
  name: 'Website',
  slug: null,
  description: null,
  startDate: null,
  targetDate: null,
  tasks: titles.map((title) => ({ id: title, title, description: null, status: null })),
})
const proposed = (...names: string[]) => ({ tasks: names.map((name) => ({ name, description: null })) })

// The projects found are listed newest first. In order: a task matches despite case and spaces, no
// match gives null rather than the newest, no proposed tasks give the newest, the ledger outranks
// a matching task, and nothing found gives null.
test.for<[object[], string[], string[], string | null]>([
  [[project('new'), project('old', 'Draw')], ['draw '], [], 'old'],
  [[project('new', 'Other')], ['Draw'], [], null],
  [[project('new'), project('old')], [], [], 'new'],
  [[project('new', 'Draw'), project('old')], ['Draw'], ['old'], 'old'],
  [[], [], ['old'], null],
])('of %j, a proposal with the tasks %j that the ledger names as %j became %s', ([found, names, ids, picked]) => {
  expect(pickProject(found as CreatedProject[], proposed(...names), ids)?.id ?? null).toBe(picked)
})

beforeEach(() => void vi.useFakeTimers())

test('a project is looked for until it is there', async () => {
  const made = project('new')
  // The call under way is already counted, so the first two lookups find nothing and the third,
  // due at 7000 ms, succeeds.
  const find = vi.fn(async () => (find.mock.calls.length < 3 ? null : made))
  const finish = vi.fn()
  startLookupPass(find, finish)
  await vi.advanceTimersByTimeAsync(7000)
  expect(finish.mock.calls).toEqual([[made]])
  // Runs past the remaining delays to show that success has cleared their timers.
  await vi.advanceTimersByTimeAsync(60_000)
  expect([find.mock.calls.length, finish.mock.calls.length]).toEqual([3, 1])
})

test('a lookup that always fails ends as not found, and one that is stopped says nothing', async () => {
  const { error } = heardConsole()
  const find = () => Promise.reject(new Error('offline'))
  const [finish, late] = [vi.fn(), vi.fn()]
  startLookupPass(find, finish)
  const stop = startLookupPass(async () => project('new'), late)
  stop()
  await vi.advanceTimersByTimeAsync(60_000)
  // Each of the six lookups logs its own failure, but only the last ends the pass, with null. The
  // stopped pass never reports the project.
  expect([finish.mock.calls, late.mock.calls, error.length]).toEqual([[[null]], [], 6])
})
