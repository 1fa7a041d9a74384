import { normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import InteractiveDiagramBlock from '.'

beforeEach(() => {
  freshHost()
  registerKindHost({ unifiedBlocks: true })
})

const FLOW_SOURCE = {
  title: 'Rivers',
  layout: { direction: 'LR' },
  nodes: [
    { id: 'spring', label: 'Spring' },
    { id: 'lake', label: 'Lake' },
    { id: 'sea', label: 'Sea' },
  ],
  edges: [
    { source: 'spring', target: 'lake' },
    { source: 'lake', target: 'sea' },
  ],
}
const FLOW = normalizeDiagramSpec(FLOW_SOURCE)

test('a diagram arranges itself', async () => {
  await render(<InteractiveDiagramBlock diagram={FLOW} />)
  const left = (name: string) => page.getByTitle(name, { exact: true }).element().getBoundingClientRect().left
  await expect.element(page.getByTitle('Spring')).toBeVisible()
  await expect.poll(() => left('Sea') - left('Spring')).toBeGreaterThan(300)
})
