/*
 * Follows the read hook through changes of its input, failures, a retry and being switched off,
 * then checks the face shown for code that did not load. The reads are promises that the test
 * settles by hand, so it decides the order in which answers arrive.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { CodeLoadFailure } from './code-load-failure'
import { useRead } from './use-read'

test('a read keeps its last good data, and an older answer never replaces a newer one', async () => {
  // Holds the latest unfinished work for each id; a second read of the same id replaces the first
  // one's entry.
  const works = new Map<string, PromiseWithResolvers<string>>()
  const read = vi.fn((id: string) => {
    const work = Promise.withResolvers<string>()
    works.set(id, work)
    return work.promise
  })
  const { result, rerender, act } = await renderHook((id = 'one') => useRead(() => read(id), [id]), {
    initialProps: 'one',
  })
  const state = () => [result.current.status, result.current.data, result.current.hasData]
  expect(state()).toEqual(['loading', undefined, false])
  await rerender('two')
  // The newer read is answered first and the older one after it, and "One" must then be ignored.
  await act(() => works.get('two')?.resolve('Two'))
  await act(() => works.get('one')?.resolve('One'))
  expect(state()).toEqual(['ready', 'Two', true])

  await rerender('three')
  // While the third read runs, the data of the second stays in place, so loading and holding data
  // are true together.
  expect(state()).toEqual(['loading', 'Two', true])
  await act(() => works.get('three')?.reject(new Error('Gone.')))
  expect([...state(), result.current.error]).toEqual(['error', 'Two', true, new Error('Gone.')])

  let retried: Promise<void> | undefined
  // The promise is kept to be checked further down, since awaiting it here would wait for a read
  // that nobody has answered yet.
  await act(() => {
    retried = result.current.retry()
  })
  // The retry has read "three" again and stored a new resolver, so this rejects the second
  // attempt; the first was already settled.
  await act(() => works.get('three')?.reject(new Error('Still gone.')))
  await expect(retried).rejects.toThrow('Still gone.')
})

test('a read that throws at once has failed; one that is switched off is ready with what it was given', async () => {
  // It throws straight away instead of returning a rejected promise, and throws undefined, so the
  // hook has to supply an error of its own.
  const read = vi.fn((): string => {
    throw undefined
  })
  const { result, rerender } = await renderHook(
    (enabled?: boolean) => useRead<string>(read, [], { enabled: enabled === true, initialData: 'Given' }),
    { initialProps: false },
  )
  // Switched off, the hook must not call the read even once, yet it counts as ready with its
  // initial data.
  expect([result.current.status, result.current.data, read.mock.calls.length]).toEqual(['ready', 'Given', 0])
  await rerender(true)
  await expect.poll(() => result.current.error).toEqual(new Error('The read failed'))
})

test('a part whose code is missing offers a reload, and says while it shows', async () => {
  heardConsole()
  const faces: boolean[] = []
  // Records the shown flag of each event, in the order in which they arrive.
  const hear = (event: Event) => faces.push((event as CustomEvent<{ shown: boolean }>).detail.shown)
  window.addEventListener('orvek:code-load-face', hear)
  const { unmount } = await render(<CodeLoadFailure what="the editor" error={new Error('404')} />)
  await expect.element(page.getByText("Couldn't load the editor")).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Reload page' })).toBeVisible()
  await unmount()
  // The listener goes only after the unmount, or the closing event with false would be missed.
  window.removeEventListener('orvek:code-load-face', hear)
  expect(faces).toEqual([true, false])
})
