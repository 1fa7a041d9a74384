import { changePagePerson } from '@quendal/auth/testing/clients'
import { scriptedDb } from '@quendal/data/testing/scripted-db'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { annotationsKeyOf, refreshAnnotations, useAnnotations } from './record-annotations'

let comments: () => unknown
let reads = 0
let number = 0

beforeEach(() => {
  freshHost()
  reads = 0
  comments = () => [{ id: 'a', body: 'A', resolved_at: null }]
  const { client } = scriptedDb(({ path }) => {
    if (!path.endsWith('cmt_list')) return []
    reads++
    return comments()
  })
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => 'me' } })
})
afterEach(() => void vi.restoreAllMocks())

async function showRecord() {
  const source = { token: 'note', id: `n${++number}` }
  const key = annotationsKeyOf(source)
  const { result } = await renderHook(() => useAnnotations(key))
  return { shown: () => result.current, refresh: (force = false) => refreshAnnotations(key, source, { force }) }
}

const bodies = (snapshot: ReturnType<typeof useAnnotations>) => snapshot.confirmed.map(({ body }) => body)

test('one reading serves all that ask, and what was read stays until somebody insists', async () => {
  const { shown, refresh } = await showRecord()
  const first = refresh()
  expect(refresh()).toBe(first)
  await first
  await refresh()
  expect([bodies(shown()), shown().commentAccessKnown, reads]).toEqual([['A'], true, 1])
  await refresh(true)
  expect(reads).toBe(2)
})

test('only the newest of several readings is shown', async () => {
  const { shown, refresh } = await showRecord()
  const slow = Promise.withResolvers<unknown>()
  comments = () => slow.promise
  const older = refresh()
  await expect.poll(() => reads).toBe(1)
  comments = () => [{ id: 'b', body: 'New' }]
  await refresh(true)
  slow.resolve([{ id: 'a', body: 'Old' }])
  await older
  expect([bodies(shown()), shown().doors]).toEqual([['New'], false])
})

test('a failure is told in words, and the next reading takes it away', async () => {
  heardConsole()
  const { shown, refresh } = await showRecord()
  comments = () => Response.json({ code: '42501', message: 'permission denied' }, { status: 403 })
  await refresh()
  expect(shown().error).toContain('You can’t do this here, so loading the comments did not go through.')
  comments = () => []
  await refresh()
  expect(shown().error).toBeNull()
})

test('what a hidden page loses is read again when it shows', async () => {
  const { warn } = heardConsole()
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  const { shown, refresh } = await showRecord()
  comments = () => {
    throw new TypeError('Load failed')
  }
  await refresh()
  expect([shown().error, warn.length]).toEqual([null, 1])
  comments = () => [{ id: 'a', body: 'Back' }]
  visibility.mockReturnValue('visible')
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(() => bodies(shown())).toEqual(['Back'])
})

test('the next person does not see what the former one read', async () => {
  const { shown, refresh } = await showRecord()
  await refresh()
  const later = Promise.withResolvers<unknown>()
  comments = () => later.promise
  await changePagePerson('ben')
  await expect.poll(() => bodies(shown())).toEqual([])
  later.resolve([{ id: 'b', body: 'For Ben' }])
  await expect.poll(() => bodies(shown())).toEqual(['For Ben'])
})
