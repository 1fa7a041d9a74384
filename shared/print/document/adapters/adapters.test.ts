import { readZip } from '@quendal/workbook/zip'
import { expect, test } from 'vitest'
import { exportContent } from '../../export/formats/export-content'

test('a text in a language becomes a document with one code block', async () => {
  const notices: string[] = []
  const file = await exportContent({ kind: 'text', text: '# 1 < 2', language: 'python' }, 'epub', {
    filename: 'my.notes.txt',
    onNotice: ({ sentence }) => notices.push(sentence),
  })
  const page = await (await readZip(file.bytes)).get('OEBPS/chapter-1.xhtml')?.text()
  expect(page).toContain('<pre class="doc-code" data-language="python"><code># 1 &lt; 2</code></pre>')
  expect([file.filename, file.mime, notices]).toEqual(['my.notes.epub', 'application/epub+zip', []])
})

test('what was cancelled while a file was written gives none', async () => {
  const stop = new AbortController()
  const file = exportContent({ kind: 'markdown', text: '![a](lost:b)' }, 'docx', {
    signal: stop.signal,
    onNotice: () => stop.abort(),
  })
  await expect(file).rejects.toMatchObject({ name: 'AbortError', message: 'Canceled' })
})

test('data is no text', async () => {
  const file = exportContent({ kind: 'json', value: [1] }, 'pdf')
  await expect(file).rejects.toThrow('A document needs text or Markdown content. Download it as JSON or CSV instead.')
})
