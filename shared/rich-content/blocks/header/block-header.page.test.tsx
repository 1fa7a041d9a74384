/*
 * Browser tests that render header rows and compare their text with what is expected. The table's
 * cases draw the base row with unified blocks switched on, and the last test draws the other row
 * with no block around it. Since the cases register a host capability, freshHost runs before each
 * test.
 */
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { BlockHeaderRow, BlockHeaderRowBase } from './block-header-row'

beforeEach(freshHost)

// A type label that only repeats the title, but for case and outer spaces, is expected to be left
// out; beside a title that is an element it stays.
test.for([
  [{ title: 'Comparison', typeLabel: ' comparison ' }, 'Comparison'],
  [{ title: <em>Comparison</em>, typeLabel: 'Chart' }, 'Comparison|Chart'],
  [{ title: 'Moving', typeLabel: 'Task list', subtitle: 'By Friday', actions: '' }, 'Moving|Task list|By Friday'],
  [{ title: 'Moving', streaming: 'Drawing' }, 'Moving|Drawing'],
  [
    { title: 'Moving', streaming: true, hostActions: 'Pin', actions: 'Sort', fullScreen: 'Large' },
    'Moving|Streaming|Sort|Pin|Large',
  ],
  [{ title: 'Tides', look: 'label', stats: [{ label: 'high', value: 4.1 }] }, 'Tides|high|4.1'],
  [{ title: 'Tides', look: 'kind', icon: '~', subtitle: 'Ardmore' }, '~|Tides|Ardmore'],
  [{ title: 'Tides', look: 'block', icon: '~', shortTitle: true, subtitle: 'Ardmore' }, 'Tides|Ardmore'],
] as const)('%s', async ([props, texts]) => {
  registerKindHost({ unifiedBlocks: true })
  const { container } = await render(<BlockHeaderRowBase {...props} />)
  // Text nodes are visited in document order, so the joined string checks the sequence of the
  // parts as well as their presence.
  const walker = document.createTreeWalker(container, NodeFilter.SHOW_TEXT)
  const found: string[] = []
  while (walker.nextNode()) found.push(walker.currentNode.textContent ?? '')
  expect(found.join('|')).toBe(texts)
})

test('a header outside of any block has no type label, whatever it is given', async () => {
  const given = { title: 'Moving', typeLabel: 'Task list' }
  const { container } = await render(<BlockHeaderRow {...given} />)
  expect(container.textContent).toBe('Moving')
})
