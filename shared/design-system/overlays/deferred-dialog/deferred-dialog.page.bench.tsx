import { benchmark } from '@quendal/testing/benchmark'
import { expect, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { deferredDialog } from '.'

benchmark('A deferred dialog', async (row) => {
  const load = vi.fn(async () => () => 'Open')
  const Dialog = deferredDialog('Sample', load, () => true)
  void Dialog.preload()
  void Dialog.preload()
  const { container } = await render(<Dialog />)
  await expect.element(container).toHaveTextContent('Open')
  row('loads for two preloads and an opening', load.mock.calls.length, 1)
})
