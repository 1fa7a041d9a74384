import type { Element, Root } from 'hast'
import { expect, test } from 'vitest'
import { parseHtml } from '../../safe-html'
import { HOSTILE_ANSWERS } from '../testing/hostile-answers'
import { markdownToHtmlForSkin } from './convert'
import type { MarkdownNotice } from './markdown-notice'

const elementsOf = (node: Root | Element): Element[] =>
  node.children.flatMap((child) => (child.type === 'element' ? [child, ...elementsOf(child)] : []))

const isHarmful = ({ tagName, properties }: Element) =>
  /^(?:script|style|iframe|form|object|embed|link|meta|base|textarea)$/.test(tagName) ||
  Object.entries(properties).some(
    ([name, value]) => /^on/i.test(name) || /^\s*(?:javascript|vbscript|data:text)/i.test(String(value)),
  )

test.for(HOSTILE_ANSWERS)('nothing runs in %j', (answer) => {
  for (const skin of ['document', 'article'] as const) {
    const html = markdownToHtmlForSkin(answer, skin)
    expect(elementsOf(parseHtml(html)).filter(isHarmful)).toEqual([])
  }
})

test('in an attribute stands the TeX of a formula, and in an address what was written', () => {
  const html = markdownToHtmlForSkin('![so $x^2$](https://a.example/$b^2$.png) <img alt="$y^2$" src="c">', 'document')
  expect(html.match(/(?:alt|src)="[^"]*"/g)).toEqual([
    'src="https://a.example/$b^2$.png"',
    'alt="so x^2"',
    expect.stringMatching(/^alt="\$?y\^2\$?"$/),
    'src="c"',
  ])
})

test('finished pieces in a tag become texts', () => {
  const html = markdownToHtmlForSkin('<img alt=`x` title="a `b` \\*" src="c">', 'article')
  expect(html).toBe('<p><img alt="x" title="a b *" src="c"></p>')
})

test('what is not closed swallows none of the text behind it', () => {
  const text = ['<textarea>', '<iframe src="x">', '<title>', '<plaintext>', '<!--', '<select>', '<svg>', 'a <b c']
  for (const opener of text) expect(markdownToHtmlForSkin(`${opener}\n\nThe rest`, 'article')).toContain('The rest')
})

test('only check boxes stay of the fields', () => {
  const html = markdownToHtmlForSkin('a <input name="password"><input type="checkbox" checked> b', 'article')
  expect(html).toBe('<p>a <input type="checkbox" checked> b</p>')
})

test('a person is told once that markup is missing', () => {
  const notices: MarkdownNotice[] = []
  const onNotice = (notice: MarkdownNotice) => notices.push(notice)
  markdownToHtmlForSkin('<form>a</form> <b onclick="x">c</b>\n\n<script>d</script>', 'article', { onNotice })
  markdownToHtmlForSkin('<b>a</b> <br> b < c <math><mi>x</mi></math>', 'article', { onNotice })
  markdownToHtmlForSkin('', 'article', { onNotice })
  expect(notices.map(({ code }) => code)).toEqual(['html-stripped', 'empty-output'])
})
