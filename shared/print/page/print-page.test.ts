/*
 * Checks the texts that print pages are made of, as strings and without rendering them: what a
 * block escapes, and what a page's styles and script still hold once they are embedded.
 */
import { expect, test } from 'vitest'
import { fitTextScript, printBlockHtml, printPageHtml } from '.'
import { fittedSelectors } from './fit-text'

// A string has to match whole, a pattern only in shape. The empty caption must leave no
// `figcaption`.
test.for([
  [{ html: '<b>a</b>' }, '<div class="orvek-print-block"><b>a</b></div>'],
  [{ image: { src: 'a"b', caption: '' } }, /^<figure[^>]*><img src="a&quot;b" alt="Picture"[^>]*><\/figure>$/],
  [{ image: { src: 'a', alt: '<', caption: '<i>' } }, /alt="&lt;".*<figcaption>&lt;i&gt;<\/figcaption>/],
  [{ notice: '<i>' }, /^<p class="orvek-print-block orvek-print-notice"[^>]*>&lt;i&gt;<\/p>$/],
] as const)('the block %j', ([block, markup]) => {
  expect(printBlockHtml(block)).toEqual(typeof markup === 'string' ? markup : expect.stringMatching(markup))
})

test('styles that come along with a block do not end the sheet', () => {
  const page = printPageHtml('', 'A & B', 'a::after { content: "</style><script>" }')
  // The one match is the page's own end tag.
  expect(page.match(/<\/style/g)).toHaveLength(1)
  expect(page).toContain('<title>A &amp; B</title>')
})

test('which texts a page fits is read back from its own script alone', () => {
  const selectors = ['.a > b', '</script>']
  expect(fittedSelectors(printPageHtml(fitTextScript(selectors)))).toEqual(selectors)
  // The list outside the script is passed over, and `[a]` isn't JSON, so nothing is left.
  expect(
    fittedSelectors('<p>const selectors = [".a"]</p><script data-orvek-fit-text>\nconst selectors = [a]\n'),
  ).toEqual([])
})
