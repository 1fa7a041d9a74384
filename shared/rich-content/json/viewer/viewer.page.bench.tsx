import { benchmark, ratio } from '@quendal/testing/benchmark'
import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { longestPause, longJson, press, until } from '../testing/long-texts'
import { OrvekJson } from '.'
import { highlightJsonTokens } from './colours'
import { JsonDocument } from './document'
import { findJsonTables } from './tables'

async function measure(text: string) {
  const start = performance.now()
  const { container, unmount } = await render(<OrvekJson label="Long" text={text} onApply={() => {}} />)
  const code = () => container.querySelector('[data-orvek-json-code]')
  await until(() => code()?.textContent)
  const firstLines = performance.now() - start
  await until(() => container.querySelector('[data-json-group=edit]:enabled'))
  const opening = performance.now() - start
  await press(container, 'Show all')()
  await until(() => container.querySelector('.cm-scroller'))
  const scroller = container.querySelector('.cm-scroller') as HTMLElement
  const pauses = {
    scrolling: await longestPause(async () => {
      for (let part = 1; part <= 10; part++) {
        scroller.scrollTop = (scroller.scrollHeight * part) / 10
        await new Promise(requestAnimationFrame)
      }
    }),
    wrapping: await longestPause(press(container, 'Wrap long lines')),
    folding: await longestPause(press(container, 'Collapse one level')),
    typing: 0,
  }
  const elements = container.querySelectorAll('*').length
  await press(container, 'Edit')()
  const field = () => container.querySelector<HTMLElement>('[data-code-field] .cm-content')
  await until(field)
  field()?.focus()
  pauses.typing = await longestPause(() => userEvent.keyboard('   '))
  await unmount()
  return { firstLines, opening, pauses, elements }
}

benchmark('JSON of 10 MB against 1 MB', async (row) => {
  // Loads all that comes late.
  await measure(longJson.records?.(1) ?? '')
  for (const [name, shape] of Object.entries(longJson)) {
    const small = await measure(shape(1))
    const large = await measure(shape(10))
    row(`${name}: until its first lines stand`, ratio(large.firstLines, small.firstLines), 'at most 12×')
    row(`${name}: until all is known of it`, ratio(large.opening, small.opening), 'at most 12×')
    for (const action of ['scrolling', 'wrapping', 'folding', 'typing'] as const) {
      const [most, least] = [large.pauses[action], small.pauses[action]]
      row(`${name}: the longest pause while ${action}`, ratio(most, least), 'at most 2×')
    }
    row(`${name}: elements on the page`, ratio(large.elements, small.elements), 'about 1×')
  }
})

benchmarkReaders(
  'JSON',
  {
    'its colours': highlightJsonTokens,
    'all that is known of it': (text) => [new JsonDocument(text).isValid, findJsonTables(text)],
    'its layout': (text) => new JsonDocument(`[${JSON.stringify(text)}]`).metrics,
  },
  ['"', '\\"', '[', '{"a":', ',', ' '],
)
