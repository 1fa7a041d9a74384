import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { BlockIncident } from '../../blocks/failures'
import { ReportBlockFailure } from '../../blocks/failures/report-block-failure'
import { ContentIrHostBoundary } from '../../blocks/kind-views/content-ir-host'
import { SandboxedHtml } from '../../html/sandboxed-html'
import { BlockFrame } from './block-frame'
import { SafeBlockRenderer } from './safe-block-renderer'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => void vi.restoreAllMocks())

function View({ content }: { content: string }) {
  if (!content.startsWith('good')) throw new Error('The view is broken.')
  return <p>{content}</p>
}

interface FramedProps {
  content: string
  type?: string
  isStreamActive?: boolean
}

const Framed = ({ content, type = 'json', isStreamActive }: FramedProps) => (
  <BlockFrame block={{ type, content }} index={0} isStreamActive={isStreamActive}>
    <View content={content} />
  </BlockFrame>
)

test('a block that throws shows its text, and is drawn again when an edit of equal length mends it', async () => {
  const both = (content: string) => (
    <>
      <Framed content={content} />
      <p>The rest of the answer</p>
    </>
  )
  const { rerender } = await render(both('oops!'))
  await expect.element(page.getByText('oops!')).toBeVisible()
  await expect.element(page.getByText('The rest of the answer')).toBeVisible()
  await rerender(both('good!'))
  await expect.element(page.getByText('good!')).toBeVisible()
  await rerender(both(''))
  await expect.element(page.getByText('[empty block]')).toBeInTheDocument()
})

test('a value that arrives holds its place with its shape; once it is whole, its failure is told', async () => {
  registerKindHost({ unifiedBlocks: true })
  const { container, rerender } = await render(<Framed content='{"__kind":"quiz_set","ti' isStreamActive />)
  await expect.poll(() => container.querySelector('[data-kind-loading]')).not.toBeNull()
  expect(container.querySelector('[data-block-failure]')).toBeNull()
  await rerender(<Framed content='{"__kind":"quiz_set","title":"Tides"}' isStreamActive />)
  await expect.poll(() => container.querySelector('[data-block-failure-type="quiz_set"]')).not.toBeNull()
})

test('a block waits for its turn, while prose and what still arrives don’t', async () => {
  const firstDrawn: Record<string, boolean> = {}
  const noted = (name: string) => (frame: HTMLElement | null) => {
    if (frame) firstDrawn[name] ??= frame.querySelector('[data-block-staged]') === null
  }
  const { container } = await render(
    <>
      <div ref={noted('text')}>
        <Framed type="text" content="good text" />
      </div>
      <div ref={noted('table')}>
        <Framed type="table" content="good table" />
      </div>
      <div ref={noted('arriving')}>
        <Framed type="table" content="good row" isStreamActive />
      </div>
    </>,
  )
  expect(firstDrawn).toEqual({ text: true, table: false, arriving: true })
  await expect.element(page.getByText('good table')).toBeVisible()
  expect(container.querySelector('[aria-busy]')).toBeNull()
})

test('a page without a host of its own draws the blocks and values of kinds', async () => {
  await render(
    <ContentIrHostBoundary>
      <SafeBlockRenderer
        block={{ type: 'text', content: 'Tides turn twice a day.' }}
        index={0}
        replaceBlockContent={() => {}}
      />
    </ContentIrHostBoundary>,
  )
  await expect.element(page.getByText('Tides turn twice a day.')).toBeVisible()
})

test('failures that views show themselves are filed once for each reason', async () => {
  const filed: BlockIncident[] = []
  registerKindHost({ unifiedBlocks: true, fileBlockIncident: (incident) => void filed.push(incident) })
  await render(
    <>
      <ReportBlockFailure blockType="slides" message="No slides." source={{ deck: 1 }} />
      <ReportBlockFailure blockType="slides" message="No slides either." />
      <ReportBlockFailure blockType="slides" message="It never came." reason="load_timeout" />
    </>,
  )
  expect(filed.map(({ reason, excerpt }) => [reason, excerpt])).toEqual([
    ['render_throw', '{"deck":1}'],
    ['load_timeout', ''],
  ])
})

test('HTML of nobody is shown in its height, and may do nothing', async () => {
  const { container } = await render(
    <>
      <SandboxedHtml html="<p>Menu</p>" height={300} />
      <SandboxedHtml html={undefined} title="Card" height="12rem" />
    </>,
  )
  const frames = [...container.querySelectorAll('iframe')]
  expect(
    frames.map((frame) => [frame.srcdoc, frame.ariaLabel, frame.offsetHeight, frame.getAttribute('sandbox')]),
  ).toEqual([
    ['<p>Menu</p>', 'Content', 300, ''],
    ['', 'Card', 192, ''],
  ])
})
