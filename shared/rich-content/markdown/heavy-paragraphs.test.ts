import { expect, test } from 'vitest'
import { elementsOf } from '../testing/elements'
import { rawHtmlEngine } from './late-engines/raw-html/raw-html-engine'

test.for([
  ['too many marks', ']'.repeat(5000)],
  ['quotes in quotes', `${'>'.repeat(500)} a`],
  ['lists in lists', `${'- '.repeat(500)}a`],
  ['rows of no table', `a\n${'| b | c |\n'.repeat(6000)}`.trim()],
  ['a paragraph without end', `**bold** ${'word '.repeat(11_000)}`.trim()],
] as const)('%s are shown as written, and what stands around them is read', ([, text]) => {
  expect(elementsOf(`*above*\n\n${text}\n\n*below*`)).toBe(`<p><em>above</em></p><p>${text}</p><p><em>below</em></p>`)
})

test('quotes in quotes, with blanks between their marks, hold up no page', () => {
  const quote = `${'> '.repeat(90)}deep`
  expect(elementsOf(`${quote}\n\n`.repeat(5)).match(/deep/g)).toHaveLength(5)
})

test('an item may hold only so many lists that close again, and a list may have many such items', () => {
  const below = '  - a\n    - b\n'
  const elements = elementsOf(`- one\n${below.repeat(700)}- two\n${below.repeat(10)}\n*below*`)
  expect(elements.match(/<ul>/g)?.length).toBeLessThan(700)
  expect(elements).toContain('- a\n    - b')
  expect(elements).toMatch(/<li>two<ul><li>a<ul><li>b.*<p><em>below<\/em><\/p>$/)
  expect(elementsOf('- a\n  - b\n'.repeat(700)).match(/<ul>/g)).toHaveLength(701)
})

test('directives in directives end at a depth that no text needs', () => {
  const elements = elementsOf(':::a\n'.repeat(2000))
  expect(elements.match(/dataDirective/g)?.length).toBeLessThan(30)
  expect(elements).toContain(':::a\n:::a')
})

test('a table may be as long as it likes, with or without pipes at its edges', () => {
  for (const row of ['| *a* | b |\n', '*a* | b\n']) {
    const elements = elementsOf(`a | b\n--|--\n${row.repeat(6000)}\n*below*`)
    expect(elements.match(/<em>a<\/em>/g)).toHaveLength(6000)
  }
})

test('a table in HTML may be as long as it likes', async () => {
  await rawHtmlEngine.load()
  const elements = elementsOf(`<table>\n${'<tr><td>a</td><td>b</td></tr>\n'.repeat(1500)}</table>\n\n*below*`)
  // The table's body isn't in the source: it shows that the HTML was read.
  expect(elements).toContain('<tbody><tr><td>a</td>')
  expect(elements).toContain('<p><em>below</em></p>')
})

test('a picture in the text itself may be as large as it likes', () => {
  const address = `data:image/png;base64,${'Ab3/'.repeat(50_000)}`
  for (const picture of [`![A way](${address})`, `![](${address} "A pie")`]) {
    expect(elementsOf(picture, { dataImages: true })).toContain(`<img src="${address}"`)
  }
})

test('code may be as long as it likes', () => {
  const code = `const list = [${'[1], '.repeat(12_000)}]`
  expect(elementsOf(`\`\`\`js\n${code}\n\`\`\``)).toBe(`<pre><code>${code}</code></pre>`)
})
