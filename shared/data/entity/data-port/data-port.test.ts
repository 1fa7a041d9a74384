/*
 * Drives the entity data port against a mocked client and fake channels, so the assertions cover
 * both what a caller gets back and what reaches the client. `portWith` builds a fresh port with
 * two aliases, `work` unbound and `ours` bound to organization `c` and view `mine`, and the tests
 * vary the client's answers or the port's options. Timers are fake, so the live tests subscribe,
 * run the timers, and then look at the joined channels.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { startChangeNotices } from '../../changes/notices'
import { resetNews, taskView } from '../../changes/testing/news'
import { fakeChannels } from '../../live/testing/fake-channels'
import { failure, success } from '../../results'
import {
  chooseLiveOrganizations,
  createEntityDataPort,
  createEntityRealtime,
  type EntityClient,
  type EntityDataPortOptions,
  type EntityRow,
  type ListOptions,
  toEntityFilterLeaf,
  toEntityListQuery,
  type WhereCondition,
} from '..'

beforeAll(async () => void (await startChangeNotices()))
beforeEach(() => void vi.useFakeTimers())
afterEach(resetNews)

const DOWN = failure({ code: 'unreachable', message: 'Down.' })
const rowIn = (organization_id: string): EntityRow => ({ id: crypto.randomUUID(), organization_id, version: 1 })
const pageOf = (rows: EntityRow[], fields = {}) =>
  success({ rows, total: rows.length, total_is_capped: false, has_more: false, next_after: null, ...fields })

/**
 * Since `options` is spread last, passing `realtime: undefined` really removes the realtime layer.
 * `aliases` cannot be passed, so the tests can count on `work` and `ours`.
 */
function portWith(answers: Partial<EntityClient> = {}, options: Partial<Omit<EntityDataPortOptions, 'aliases'>> = {}) {
  const none = async () => success({ rows: [] })
  const columns = [{ key: 'tier', origin: 'custom' }]
  const client = vi.mockObject<EntityClient>(
    {
      list: async () => pageOf([]),
      get: none,
      insert: none,
      update: none,
      archive: none,
      unarchive: none,
      columns: async () => success({ label: null, can_create: true, can_update: false, columns }),
      knob: async () => success(20),
      memberOrganizations: async () => success(['a', 'b', 'c']),
      ...answers,
    },
    { spy: true },
  )
  const manager = fakeChannels()
  const port = createEntityDataPort({
    client,
    realtime: createEntityRealtime({ manager }),
    aliases: {
      work: { kind: 'entity', token: 'project' },
      ours: { kind: 'entity', token: 'project', organizationId: 'c', view: 'mine', label: 'Ours' },
    },
    ...options,
  })
  const joined = () => manager.topics().map((topic) => topic.split(':')[2])
  const send = (organization_id: string, ids: string[]) =>
    manager.send(`ov:entity-changes:${organization_id}:project`, 'entity.changed', {
      entity_type: 'project',
      organization_id,
      ids,
    })
  return { port, client, manager, joined, send }
}

// Nullish values turn into a check for emptiness, while 0 stays a value to compare with. A list
// operator given a bare `'a'` gets an empty list, not a list of one.
test.each<[WhereCondition['op'], unknown, object]>([
  ['eq', 0, { op: 'eq', value: 0 }],
  ['eq', null, { op: 'empty' }],
  ['neq', undefined, { op: 'empty', negated: true }],
  ['in', 'a', { op: 'in', values: [] }],
  ['not_in', ['a'], { op: 'in', values: ['a'], negated: true }],
  ['empty', undefined, { op: 'empty' }],
  ['empty', false, { op: 'empty', negated: true }],
])('the leaf of %s %j', (op, value, leaf) => {
  expect(toEntityFilterLeaf({ column: 'name', op, value })).toEqual({ column: 'name', ...leaf })
})

// Options that ask for nothing must leave no key behind: a blank search, `all`, NaN and `archived:
// false` give `{}`. A page size of 0.5 is cut to 0 and then raised to 1.
test.each<[ListOptions, object]>([
  [{ where: [], sort: [], search: ' ', org: 'all', pageSize: Number.NaN, archived: false }, {}],
  [{ org: 'a', lane: 'mine' }, { scope: { kind: 'mine', organization_id: 'a' } }],
  [
    { search: ' x ', pageSize: 0.5, archived: true },
    { search: 'x', pageSize: 1, archived: 'archived' },
  ],
])('the query of %j', (options, query) => expect(toEntityListQuery(options)).toEqual(query))

test("a list keeps to its source's organization and view, and passes no capped total as whole", async () => {
  const heard = heardConsole()
  const row = { ...rowIn('c'), _state: {} }
  const more = { total_is_capped: true, next_after: 'stale', sort_ignored: ['name', 'due'] }
  const { port, client } = portWith({ list: async () => pageOf([row], more) })
  // `_state` is dropped from the row; it stands as undefined here because `toEqual` treats an
  // undefined member like a missing one.
  expect(await port.list('ours', { org: 'a', lane: 'all', sort: [{ column: 'tier' }] }, 'here')).toEqual(
    success({
      rows: [{ ...row, _state: undefined, _id: row.id, _version: 1, _organization_id: 'c' }],
      total: null,
      cursor: null,
    }),
  )
  // The bound `c` and `mine` win over the `a` and `all` asked for, and `tier` gets its prefix
  // because the mocked columns mark it as custom.
  expect(client.list).toHaveBeenCalledWith({
    token: 'project',
    scope: { kind: 'mine', organization_id: 'c' },
    sort: [{ column: 'custom.tier', dir: 'asc', nulls: 'last' }],
    after: 'here',
  })
  expect(heard.warn).toEqual(['[@quendal/data/entity] "ours" sorts by one column for now; ignored: name, due.'])
})

test('columns are read once for an alias, and again after a failure', async () => {
  const { port, client } = portWith({}, { tokensAreAliases: true })
  client.columns.mockResolvedValueOnce(DOWN)
  // An empty `where` still makes `list` read the columns, so both calls share the one read that
  // fails.
  expect(await Promise.all([port.sources(), port.list('work', { where: [] })])).toEqual([DOWN, DOWN])
  expect(await port.describe('task')).toMatchObject(success({ token: 'task', label: 'task' }))
  expect(await port.sources()).toMatchObject(success([{ label: 'work', canUpdate: false }, { label: 'Ours' }]))
  await port.columns('work')
  // The four reads are the failed one for `work`, one for `task`, then one each for `work` and
  // `ours`. The last `columns('work')` is served from the cache.
  expect(client.columns).toHaveBeenCalledTimes(4)
})

test('gets of one turn are one read, and an archived row is gone', async () => {
  const [live, archived] = [rowIn('a'), { ...rowIn('a'), _state: { archived: true } }]
  const { port, client } = portWith({ get: async () => success({ rows: [live, archived] }) })
  const answers = await Promise.all([live.id, archived.id, live.id.toUpperCase()].map((id) => port.get('work', id)))
  expect(answers).toMatchObject([success({ _id: live.id }), success(null), success({ _id: live.id })])
  expect(client.get.mock.calls).toEqual([['project', [live.id, archived.id]]])
})

test('what is refused in words', async () => {
  const { port, client } = portWith()
  // `constructor` is inherited by plain objects, so it checks that aliases are looked up as own
  // keys. The last create does reach the client, whose default answer holds no rows, and so it
  // reads as saved but not visible.
  const answers = [
    await port.list('constructor'),
    await port.archive('work', 'pending-1'),
    await port.create('work', {}),
    await port.create('ours', { name: 'New', _pending: true }),
  ]
  expect(answers.map((result) => !result.ok && `${result.error.code}: ${result.error.message}`)).toEqual([
    'not_found: This Applet has no data source called "constructor".',
    'invalid_argument: "pending-1" is not a row id.',
    'organization_required: Choose the organization this new record belongs to.',
    'not_found: The new row was saved, but you cannot open it now, so it is not shown here.',
  ])
  // A single insert shows that the create without an organization stopped before the client, and
  // that `_pending` was stripped from the values.
  expect(client.insert.mock.calls).toEqual([['project', 'c', [{ name: 'New' }], expect.any(String)]])
  for (const event of ['rows', 'rows:', 'rows:other'])
    expect(() => port.subscribe(event, () => {})).toThrow(`"${event}" is not`)
})

describe('live lists', () => {
  // With a large cap, the active `b` leads, `c` with three shown rows comes before `a` with one,
  // and `d` with none ends the list. `left` is shown but is not among the members, so it is not
  // joined, even as the active one. In the last case `d` leads as the filtered organization.
  test.each([
    [{ cap: 9 }, 'b c a d'],
    [{ cap: 2 }, 'b c'],
    [{ cap: -1 }, ''],
    [{ cap: 9, active: 'left', filtered: 'd' }, 'd c a b'],
  ])('with %j join %j', (choice, ids) => {
    const shown = ['a', 'c', 'c', 'left', 'c']
    expect(chooseLiveOrganizations({ members: ['d', 'c', 'b', 'a'], active: 'b', shown, ...choice }).join(' ')).toBe(
      ids,
    )
  })

  // Scalars go through `Number`, so `true` allows one and null allows none. The unreadable ones
  // fall back to 20, which lets in all three member organizations.
  test.each([
    [success('2'), 2, 0],
    [success(true), 1, 0],
    [success(null), 0, 0],
    [success('many'), 3, 1],
    [success([]), 3, 1],
    [success(-1), 3, 1],
    [DOWN, 3, 1],
  ])('the knob %j lets %i organizations join', async (knob, count, warnings) => {
    const heard = heardConsole()
    const { port, joined } = portWith({ knob: async () => knob })
    // Two lists on one port share one read of the knob, so a bad value warns once and not twice.
    for (const _list of [1, 2]) port.subscribe('rows:work', () => {})
    await vi.runAllTimersAsync()
    expect({ joined: joined().length, warnings: heard.warn.length }).toEqual({ joined: count, warnings })
  })

  test('say once that they are not live', () => {
    const heard = heardConsole()
    const ports = [
      portWith({}, { tokensAreAliases: true }),
      portWith({}, { tokensAreAliases: true, realtime: undefined }),
    ]
    for (const { port } of [...ports, ...ports]) port.subscribe('rows:task', () => {})()
    expect(heard.warn).toEqual([
      expect.stringContaining('"task" sends no live'),
      expect.stringContaining('no realtime layer'),
    ])
  })

  test("tell the applet and the page's views, and lose no notice when they follow the rows shown", async () => {
    const answers = { knob: async () => success(2), list: async () => pageOf([rowIn('c')]) }
    const { port, manager, joined, send } = portWith(answers, { organization: 'b' })
    const { read } = taskView({ recordType: 'project' })
    const told: unknown[] = []
    const stop = port.subscribe('rows:work', ({ ids }) => told.push(ids))
    await vi.runAllTimersAsync()
    expect(joined()).toEqual(['b', 'a'])
    send('a', ['first'])
    await vi.runAllTimersAsync()

    // The timers do not run between this notice and the list read, so `second` is still being
    // gathered when the row from `c` changes the choice to `b` and `c`.
    send('b', ['second'])
    await port.list('work')
    await vi.runAllTimersAsync()
    // The null stands for a full reread, which covers the ids that the replaced subscription was
    // still holding.
    expect({ joined: joined(), told }).toEqual({ joined: ['b', 'c'], told: [['first'], null] })
    await expect.poll(() => read.toSorted()).toEqual(['all', 'first', 'second'])
    expect(manager.log).not.toContain('close ov:entity-changes:b:project')
    stop()
    expect(joined()).toEqual([])
  })

  test("follow the next person's organizations, whose columns are read anew", async () => {
    const { port, client, joined } = portWith()
    port.subscribe('rows:work', () => {})
    await port.columns('work')
    await vi.runAllTimersAsync()
    client.memberOrganizations.mockResolvedValue(success(['d']))
    await changePagePerson('ben')
    await port.columns('work')
    await vi.runAllTimersAsync()
    expect({ joined: joined(), columnReads: client.columns.mock.calls.length }).toEqual({
      joined: ['d'],
      columnReads: 2,
    })
  })

  test('try again for the organizations, and leave one that the person has left', async () => {
    const heard = heardConsole()
    const { port, client, manager, joined } = portWith()
    // Two refusals use up the waits of 1 and 5 seconds; the third read succeeds and joins `c`.
    client.memberOrganizations.mockResolvedValueOnce(DOWN).mockResolvedValueOnce(DOWN)
    port.subscribe('rows:ours', () => {})
    await vi.runAllTimersAsync()
    expect(joined()).toEqual(['c'])
    expect(heard.warn[0]).toBe('[@quendal/data/entity] Could not read your organizations for live updates: Down.')

    // Losing the channel makes the list forget the memberships and read them again. `ours` is
    // bound to `c`, so without that membership it joins nothing, not `a`.
    client.memberOrganizations.mockResolvedValue(success(['a']))
    manager.disconnect()
    await vi.runAllTimersAsync()
    expect(joined()).toEqual([])
  })
})
