import { heardConsole } from '@quendal/kit/testing/console'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { registerContentHost } from '../register'
import { pretendPage } from '../testing/pretend-page'
import { WRITTEN_ANSWERS } from '../testing/written-answers'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

beforeEach(() => {
  freshHost()
  heardConsole()
  registerContentHost(pretendPage(() => []))
})

/** The words on the screen, with those in fields. */
function wordsOf(container: Element): string {
  const fields = [...container.querySelectorAll('input, textarea')].map((field) => (field as HTMLInputElement).value)
  return [container.textContent, ...fields].join(' ').replace(/\s+/g, ' ')
}

test.for(WRITTEN_ANSWERS)('$name', async ({ answer, seen, unseen = [] }) => {
  const drawn = (isStreaming: boolean, source: string) => (
    <RichContent level="full" source={source} isStreaming={isStreaming} messageId={MESSAGE} />
  )
  const { container, rerender } = await render(drawn(true, answer.slice(0, answer.length / 2)))
  await rerender(drawn(true, answer))
  await rerender(drawn(false, answer))
  const missing = () => seen.filter((words) => !wordsOf(container).includes(words))
  await expect.poll(missing).toEqual([])
  // Until its view has come, a block may show its source.
  const misread = () => unseen.filter((words) => wordsOf(container).includes(words))
  await expect.poll(misread).toEqual([])
})
