/*
 * Prints markdown in a real document and looks at what arrives. A registered host collects the
 * finished pages in place of a printer, and `show` loads their HTML into a frame, where the tests
 * can ask the engine about elements, styles and scripts. After each test the host is released and
 * the frames are removed.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { describeLostPictures } from '../page/lost-pictures'
import { registerPrintHost } from '../page/print-host'
import { renderMarkdownDocument } from './markdown-page'
import { printMarkdown, printMarkdownWhenReady } from './print-markdown'
import { HOSTILE_ANSWERS } from './testing/hostile-answers'

const FENCE = '```'
/**
 * Does nothing until `takePages` puts the host's own release here, so `afterEach` can call it
 * after tests that registered none.
 */
let release = () => {}

afterEach(() => {
  release()
  document.body.replaceChildren()
})

/** The pages that reach the printer, with their titles. */
function takePages() {
  const pages: { readonly html: string; readonly title: string }[] = []
  release = registerPrintHost((html, { title }) => void pages.push({ html, title }))
  return pages
}

async function show(html: string): Promise<Document> {
  const frame = Object.assign(document.createElement('iframe'), { srcdoc: html, width: 900 })
  // Listens before the frame is appended, because that starts the load and the event comes once.
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
  document.body.append(frame)
  await loaded
  return frame.contentDocument as Document
}

test('blocks are drawn before the page is written, with their styles once', async () => {
  const pages = takePages()
  const answer = `${FENCE}chart\na\n${FENCE}\n${FENCE}chart\nb\n${FENCE}\n$x$`
  const outcome = await printMarkdownWhenReady(answer, {
    title: 'Sales',
    extraCss: '.mine {}',
    renderBlock: async ({ body }) => ({
      html: `<p class="orvek-chart">${body}</p>`,
      css: '.orvek-chart { color: red }',
    }),
  })
  expect([outcome, pages.map(({ title }) => title)]).toEqual(['opened', ['Sales']])
  const [{ html } = { html: '' }] = pages
  // The order is that of the sheet: `extraCss` comes before the styles of the blocks. Both charts
  // bring equal css, which a Set in `printMarkdownWhenReady` makes one.
  expect(html.match(/\.orvek-chart \{|\.mine \{\}|\/\* KaTeX/g)).toEqual(['/* KaTeX', '.mine {}', '.orvek-chart {'])
  const page = await show(html)
  expect(Array.from(page.querySelectorAll('.orvek-chart'), (chart) => chart.textContent)).toEqual(['a', 'b'])
  expect(Array.from(page.querySelectorAll('button'), (button) => button.textContent)).toEqual([
    'Print / Save as PDF',
    'Close',
  ])
})

test('a reserved window gets the page', () => {
  const write = vi.fn(() => 'downloaded' as const)
  // The target's answer is passed on as the outcome, even though it says that it is blocked; no
  // other window is opened.
  expect(printMarkdown('# A <b', { pending: { blocked: true, write, close() {} }, title: '</title>' })).toBe(
    'downloaded',
  )
  expect(write).toHaveBeenCalledWith(
    expect.stringMatching(/<title>&lt;\/title&gt;<\/title>[\s\S]*<h1 class="orvek-h1">/),
  )
})

test('a page whose title is empty has the usual one', async () => {
  const pages = takePages()
  // An empty title is no missing one: a default in the destructuring or `??` would let it through,
  // so both ways of printing are tried.
  printMarkdown('a', { title: '' })
  await printMarkdownWhenReady('a', { title: '', renderBlock: () => undefined })
  expect(pages.map(({ html, title }) => [title, /<title>(.*)<\/title>/.exec(html)?.[1]])).toEqual([
    ['AI Response', 'AI Response'],
    ['AI Response', 'AI Response'],
  ])
})

test('a picture that never comes leaves its description', async () => {
  // This one loads, while `data:,` holds no picture and fails. The image named `createElement`
  // hides the document's method of that name, so the replacing must not rely on
  // `page.createElement`.
  const drawing = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 4"/>')}`
  const page = await show(
    `<p><img src="data:," alt="The pier"> at <img src="${drawing}" alt="dawn"></p><img name="createElement"><img src="data:," alt="The sea" style="display:block">`,
  )
  describeLostPictures(page)
  // Of four pictures the drawing stays, and its description is no part of the text. The other
  // three became spans, the one without a description an empty one.
  expect([page.body.textContent, page.images.length]).toEqual(['The pier at The sea', 1])
  // What stood on a line of its own still does.
  expect(Array.from(page.querySelectorAll('span'), ({ style }) => style.display)).toEqual(['', '', 'block'])
})

test('the engine reads the margins of the paper', async () => {
  const page = await show(renderMarkdownDocument('a', { skin: 'article' }))
  // Read from the parsed sheets and not from the text, so a margin that the engine rejects would
  // be missing here.
  const rules = Array.from(page.styleSheets).flatMap((sheet) => Array.from(sheet.cssRules))
  const paper = rules.find((rule) => rule.cssText.startsWith('@page')) as CSSPageRule | undefined
  expect(paper?.style.margin).toBe('0.6in 0.65in 0.7in')
})

test('no hostile answer runs anything, in either skin', async () => {
  const harmed = vi.spyOn(window, 'alert').mockImplementation(() => {})
  for (const skin of ['document', 'article'] as const) {
    // Each page runs in a frame with an `alert` of its own. Only a call to the parent's reaches
    // the spy.
    const answers = HOSTILE_ANSWERS.map((answer) => answer.replaceAll('alert(1)', 'parent.alert(1)'))
    const pages = await Promise.all(answers.map((answer) => show(renderMarkdownDocument(answer, { skin }))))
    // A `javascript:` address runs on a click, so loading the page would not be enough to show it.
    for (const page of pages) for (const link of page.querySelectorAll('a')) if (link.hash === '') link.click()
  }
  expect(harmed).not.toHaveBeenCalled()
})
