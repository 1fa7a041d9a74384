/*
 * Builds whole books from short texts, unpacks the zip again and checks the pages inside, so that
 * cutting into chapters, links, navigation and package data are tested together. The options are
 * fixed, which keeps identifier and time the same on each run. The reading of dates is checked
 * directly on its function.
 */
import { readZip } from '@quendal/workbook/zip'
import { expect, test } from 'vitest'
import { parseDocument } from '../tree/parse-document'
import { documentToEpub } from './document-to-epub'
import { bookDate } from './package-document'

const OPTIONS = { images: new Map(), now: new Date('2026-05-01T10:00:00.5Z'), identifier: 'urn:x' }

async function bookOf(source: string): Promise<(file: string) => Promise<string>> {
  const book = await readZip(await documentToEpub(parseDocument(source), OPTIONS))
  // A file that isn't in the book reads as an empty string, so the assertion on its content fails
  // instead of the read.
  return async (file) => (await book.get(`OEBPS/${file}`)?.text()) ?? ''
}

test('links lead to the chapter that holds their place', async () => {
  const read = await bookOf(`Before[^1] [web](https://a.example) [file](other.html) [there](#there)

# One

@fig:a

<!-- pagebreak -->

# Two {#there}

![A](https://a.example/a.png){#fig:a}

@fig:a

[^1]: A note.`)
  const before = await read('chapter-1.xhtml')
  expect(before).toContain('<title>Start</title>')
  // The text before the first heading is chapter 1, so "Two" is chapter 3. The address other.html
  // is neither a web page nor a place in the book, and only its words remain.
  expect(before).toMatch(/<a href="https:\/\/a\.example\/">web<\/a> file <a href="chapter-3\.xhtml#there">there<\/a>/)
  expect(await read('chapter-2.xhtml')).toContain('href="chapter-3.xhtml#fig:a"')
  const last = await read('chapter-3.xhtml')
  expect(last).toContain('class="doc-xref" href="#fig:a"')
  // The picture couldn't be had, and a book refers to nothing outside itself.
  expect(last).toContain('Image unavailable: A')
  expect(await read('chapter-4.xhtml')).toContain('href="chapter-1.xhtml#noteref-1"')
  expect(await read('content.opf')).toContain('<meta property="dcterms:modified">2026-05-01T10:00:00Z</meta>')
})

test('a text without words is a book too', async () => {
  const read = await bookOf('')
  expect(await read('chapter-1.xhtml')).toContain('<title>Document</title>')
  expect(await read('nav.xhtml')).toContain('<li class="toc-l1"><a href="chapter-1.xhtml">Document</a></li>')
})

test.for([
  ['2026-05-01', '2026-05-01'],
  ['May 1, 2026', '2026-05-01'],
  ['1 May 2026', '2026-05-01'],
  ['2026-13-01', undefined],
  ['spring 2026', undefined],
  ['1/5/2026', undefined],
] as const)('the date %j in a book', ([date, written]) => {
  expect(bookDate(date)).toBe(written)
})
