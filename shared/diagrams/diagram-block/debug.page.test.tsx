/*
 * Renders one sample diagram in strict mode and gathers what the console is told meanwhile. After
 * five seconds the comparison with an empty list puts the place of each box and these messages
 * into the test's output.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { StrictMode } from 'react'
import InteractiveDiagramBlock from '.'
import { registerKindHost } from '@quendal/rich-content/host'
import { HARBOUR_TEAM } from '../../../tools/gallery/samples/diagrams'

test('debug', async () => {
  const logs: string[] = []
  // An error is written with its stack, and each message is cut after 600 characters.
  for (const kind of ['warn', 'error', 'log'] as const) vi.spyOn(console, kind).mockImplementation((...a) => void logs.push(`${kind} ${a.map((x) => (x instanceof Error ? x.stack : String(x))).join(' ').slice(0, 600)}`))
  registerKindHost({ unifiedBlocks: true })
  const { container } = await render(<StrictMode><InteractiveDiagramBlock diagram={HARBOUR_TEAM} /></StrictMode>)
  await new Promise((r) => setTimeout(r, 5000))
  const places = [...container.querySelectorAll<HTMLElement>('.react-flow__node')].map((n) => n.dataset.id + n.style.transform)
  expect([places, logs]).toEqual([])
})
