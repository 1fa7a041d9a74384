import { followPersonOf } from '@quendal/auth/custody/person-change'
import type { SessionCustodyStore, SessionListener } from '@quendal/auth/custody/store'
import { expect, test, vi } from 'vitest'
import { createRunRegistry, runRegistryView } from '.'

const idsOf = (entries: readonly { readonly runId: string }[]) => entries.map(({ runId }) => runId)

test('runs are found by what they belong to, in the order they were added', () => {
  const registry = createRunRegistry()
  const commits: unknown[] = []
  registry.onCommit(({ kind, previous }) => commits.push([kind, previous?.conversationId]))
  registry.add('a', { conversationId: 'c', requestId: 'r' })
  registry.add('b', { conversationId: 'c', requestId: 'r', parentRunId: 'a' })
  registry.add('a', { conversationId: 'd', value: 1 })
  registry.update('a', { conversationId: 'c', requestId: null })
  expect([
    idsOf(registry.all()),
    registry.byConversation('c'),
    registry.byRequest('r'),
    registry.byParent('a'),
  ]).toMatchObject([['b', 'a'], { runId: 'a', value: 1 }, { runId: 'b' }, [{ runId: 'b' }]])
  expect([commits, registry.version]).toEqual([
    [
      ['add', undefined],
      ['add', undefined],
      ['add', 'c'],
      ['update', 'd'],
    ],
    4,
  ])
  expect([registry.update('x', {}), registry.getRun('__proto__')]).toEqual([null, null])
})

test('listeners are told once after a batch, also when it fails, and of each end once', () => {
  const registry = createRunRegistry()
  const told: string[] = []
  registry.subscribe(() => told.push('changed'))
  registry.onRunEnd(({ runId }) => {
    told.push(`${runId} ended`)
    registry.remove(runId)
  })
  const work = () =>
    registry.batch(() => {
      for (const id of ['a', 'b']) registry.add(id, {})
      registry.batch(() => registry.end('b'))
      registry.end('a')
      registry.end('a')
      throw new Error('on the way')
    })
  expect(work).toThrow('on the way')
  expect(told).toEqual(['changed', 'b ended', 'changed', 'a ended', 'changed'])
  expect(registry.all()).toEqual([])
})

test('an owner sees and changes only its own runs', () => {
  const registry = createRunRegistry()
  const engine = runRegistryView(registry, 'engine')
  const other = runRegistryView(engine, 'other')
  const heard = vi.fn()
  engine.onCommit(heard)
  registry.add('root', { conversationId: 'c' })
  other.add('theirs', { conversationId: 'c' })
  expect(heard).not.toHaveBeenCalled()
  engine.add('mine', { conversationId: 'c' })
  other.remove('theirs')
  expect(() => engine.update('root', {})).toThrow('run registry: run root belongs to the root, not engine')
  expect(() => other.add('mine', {})).toThrow('run registry: run mine belongs to engine, not other')
  expect([idsOf(engine.all()), other.byConversation('c'), heard.mock.calls.length]).toEqual([['mine'], null, 1])
})

test('the 501st message forgets the first, and the next person finds nothing', () => {
  const registry = createRunRegistry()
  registry.add('a', {})
  for (let row = 0; row <= 500; row++) registry.rememberMessageRun(`row ${row}`, 'r')
  expect([0, 1, 500].map((row) => registry.runRequestOfMessage(`row ${row}`))).toEqual([undefined, 'r', 'r'])

  let tell: SessionListener = () => {}
  const store: Pick<SessionCustodyStore, 'onChange'> = {
    onChange(listener) {
      tell = listener
      return () => {}
    },
  }
  followPersonOf(store as SessionCustodyStore)
  const session = (id: string) => ({ user: { id } }) as Parameters<SessionListener>[1]
  tell('INITIAL_SESSION', session('ada'))
  expect(registry.all()).toHaveLength(1)
  tell('SIGNED_IN', session('ben'))
  expect([registry.all(), registry.runRequestOfMessage('row 500')]).toEqual([[], undefined])
})
