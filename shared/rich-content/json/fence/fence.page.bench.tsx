/*
 * Checks that drawing a JSON answer costs about in proportion to its length, by rendering a short
 * and a long one in a real page and comparing their times.
 */
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { render } from 'vitest-browser-react'
import { longestPause, longJson, until } from '../testing/long-texts'

async function measure(json: string) {
  const start = performance.now()
  let firstLines = 0
  // Set inside the measured part but called after it, so that taking the page down isn't counted
  // as a pause.
  let leave = async () => {}
  const pause = await longestPause(async () => {
    const { container, unmount } = await render(
      <ChatMarkdown>{`Here it is:\n\n\`\`\`json\n${json}\n\`\`\`\n`}</ChatMarkdown>,
    )
    leave = unmount
    await until(() => container.querySelector('[data-orvek-json-code]')?.textContent)
    firstLines = performance.now() - start
  })
  await leave()
  return { firstLines, pause }
}

benchmark('An answer with 10 MB of JSON against one with 1 MB', async (row) => {
  // As a model writes it, with a line for each member.
  const lines = (megabytes: number) => JSON.stringify(JSON.parse(longJson.records?.(megabytes) ?? ''), null, 1)
  // A first run whose result is dropped, so that one-time loading doesn't burden the small text.
  await measure(lines(1))
  const small = await measure(lines(1))
  const large = await measure(lines(10))
  // Ten times the text may take twelve times as long. Quadratic work would come near a hundred.
  row('until its first lines stand', ratio(large.firstLines, small.firstLines), 'at most 12×')
  row('the longest pause until all is known of it', ratio(large.pause, small.pause), 'at most 12×')
})
