import { expect, test } from 'vitest'
import { parseDocument } from '../tree/parse-document'
import { documentToHtml } from './document-html'

const PHONE_PX = 375

async function onPhone(markdown: string): Promise<Document> {
  const frame = Object.assign(document.createElement('iframe'), {
    srcdoc: documentToHtml(parseDocument(markdown)),
    width: PHONE_PX,
  })
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
  document.body.append(frame)
  await loaded
  return frame.contentDocument as Document
}

test('on a phone a wide table scrolls by itself, with whole words', async () => {
  const row = (cell: string) => `|${`${cell}|`.repeat(8)}\n`
  const page = await onPhone(`${row('Price')}${row('-')}${row('€1,250.00')}${row('October–November')}`)
  expect(page.documentElement.scrollWidth).toBe(PHONE_PX)
  const heights = Array.from(page.querySelectorAll('tr'), ({ offsetHeight }) => offsetHeight)
  // The dash may end a line, and nothing else.
  expect(heights[2]).toBeLessThan(3 * (heights[1] ?? 0))
})

test('among tasks, other items keep their bullets', async () => {
  const page = await onPhone('- a\n- [ ] b')
  const bullets = Array.from(page.querySelectorAll('li'), (item) => getComputedStyle(item).listStyleType)
  expect(bullets).toEqual(['disc', 'none'])
})
