import type { PageTreeNode } from '@quendal/code-runtime/stored-page'
import { benchmark, timeOf } from '@quendal/testing/benchmark'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { readPageFile } from '../site-model/templates'
import { StoredFileView } from '.'

/** A page of so many nodes: paragraphs with a link and a text in each. */
function pageOf(nodes: number) {
  const text: PageTreeNode = { t: 'text', v: 'Prices' }
  const link: PageTreeNode = { t: 'prim', name: 'Link', props: [['href', { k: 'lit', v: '/prices' }]], kids: [text] }
  const paragraph: PageTreeNode = { t: 'el', tag: 'p', props: [], kids: [link, text] }
  const kids = Array<PageTreeNode>(Math.floor((nodes - 1) / 4)).fill(paragraph)
  const main = { ps: [], lets: [], root: { t: 'frag', kids } }
  return readPageFile({ id: 'f', version: nodes, compiled: { v: 1, kind: 'tree', uses: [], main, components: {} } })
}

function draw(nodes: number): void {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  const given = { role: 'page', data: {}, slug: 'northwind', parts: {} } as const
  flushSync(() => root.render(<StoredFileView {...given} file={pageOf(nodes)} />))
  if (container.querySelectorAll('a').length !== Math.floor((nodes - 1) / 4)) throw new Error('The page was not drawn.')
  container.getBoundingClientRect()
  root.unmount()
  container.remove()
}

benchmark('A company’s stored page', async (row) => {
  draw(500)
  const [small, large] = [await timeOf(() => draw(500), 15), await timeOf(() => draw(5000), 15)]
  row('5,000 nodes, against 500', `${(large / small).toFixed(1)}×`, 'at most 12×')
})
