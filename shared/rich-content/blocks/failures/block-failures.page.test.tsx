import { registerKindHost } from '@quendal/rich-content/register'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockGuard } from './block-guard'
import type { BlockIncident } from './block-incidents'
import { BlockLoadingFrame } from './block-loading-frame'
import { useBlockLoadExpired } from './load-timeout'

let filed: BlockIncident[]

beforeEach(() => {
  freshHost()
  filed = []
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function View({ text }: { text: string }) {
  if (text.startsWith('broken')) throw new Error(`cannot read ${text}`)
  return <p>{text}</p>
}

const Guarded = ({ text, type = 'table' }: { text: string; type?: string }) => (
  <BlockGuard blockType={type} source={{ text }} resetKey={text} conversationId="c1" blockIndex={3}>
    <BlockGuard blockType="inner">
      <View text={text} />
    </BlockGuard>
  </BlockGuard>
)

test('a block that throws shows its source, and is drawn again by Retry or by new content', async () => {
  registerKindHost({ unifiedBlocks: true, fileBlockIncident: (incident) => filed.push(incident), renderHost: 'kit' })
  const both = (first: string) => (
    <>
      <Guarded text={first} />
      <Guarded text="broken too" />
      <p>The rest of the answer</p>
    </>
  )
  const { rerender, container } = await render(both('broken'))
  await expect.element(page.getByText("Couldn't display this table").first()).toBeVisible()
  await expect.element(page.getByText('The rest of the answer')).toBeVisible()
  expect(container.querySelectorAll('[data-block-failure="render_throw"]').length).toBe(2)
  // Told behind the drawing, in an effect.
  await expect
    .poll(() => filed)
    .toEqual([
      {
        reason: 'render_throw',
        blockType: 'table',
        kind: null,
        message: 'the view threw: cannot read broken',
        excerpt: '{\n  "text": "broken"\n}',
        conversationId: 'c1',
        blockIndex: 3,
        host: 'kit',
        build: 'unknown',
      },
    ])

  await page.getByRole('button', { name: 'Show source' }).first().click()
  await expect.element(page.getByRole('button', { name: 'Hide source' })).toBeVisible()
  expect(container.querySelector('pre')?.textContent).toBe(filed[0]?.excerpt)
  await page.getByRole('button', { name: 'Retry' }).first().click()
  await expect.element(page.getByText("Couldn't display this table").first()).toBeVisible()
  await rerender(both('mended'))
  await expect.element(page.getByText('mended')).toBeVisible()
})

test('a view that doesn’t arrive is given up, by the time in which the page could be seen', async () => {
  registerKindHost({ unifiedBlocks: true })
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const Expiry = () => <output>{useBlockLoadExpired() ? 'given up' : 'waiting'}</output>
  await render(
    <>
      <Expiry />
      <BlockLoadingFrame family="chart" minHeight={80} />
    </>,
  )
  const state = page.getByText(/given up|waiting/)
  vi.advanceTimersByTime(60_000)
  hidden.mockReturnValue(false)
  vi.advanceTimersByTime(15_000)
  await expect.element(state).toHaveTextContent('waiting')
  vi.advanceTimersByTime(1000)
  await expect.element(state).toHaveTextContent('given up')
  await expect.element(page.getByText("This chart didn't load")).toBeVisible()
})
