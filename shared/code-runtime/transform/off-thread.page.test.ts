import { expect, test, vi } from 'vitest'
import { startTransformWorker, transformedNow, transformOffThread } from '.'

test('the worker compiles, and equal files are compiled once', async () => {
  const worker = startTransformWorker()
  if (!worker) throw new Error('This browser has workers.')
  const post = vi.spyOn(worker, 'postMessage')
  const files = { 'App.tsx': 'export default () => <p>{new Map().size}</p>' }
  expect(transformedNow(files, 'App.tsx')).toBeUndefined()
  const [first, second] = await Promise.all([
    transformOffThread(files, 'App.tsx'),
    transformOffThread({ ...files }, 'App.tsx'),
  ])
  expect(first).toMatchObject({ ok: true, graph: { entry: 'App.tsx' } })
  expect(second).toBe(first)
  expect(transformedNow(files, 'App.tsx')).toBe(first)
  expect(post).toHaveBeenCalledOnce()
  // The graph came from the worker whole.
  expect(first.ok && first.graph.modules.get('App.tsx')?.freeNames.get('Map')).toBe('value')
})
