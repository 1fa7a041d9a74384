import { noteShownImage } from '@quendal/rich-content/media/shown-images'
import { readZip } from '@quendal/workbook/zip'
import { afterEach, expect, test, vi } from 'vitest'
import { exportContent } from '../../export/formats/export-content'

const PICTURE = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNoAAAAggCBd81ytgAAAABJRU5ErkJggg=='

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

afterEach(() => vi.unstubAllGlobals())

test.for(['pdf', 'docx', 'epub', 'html', 'rich-html'])(
  '%s holds a foreign picture once the person has let it through',
  async (format) => {
    vi.stubGlobal('location', new URL('https://app.example/'))
    const fetch = vi.fn(async () => new Response(Buffer.from(PICTURE, 'base64')))
    vi.stubGlobal('fetch', fetch)
    const address = `https://tracker.example/${format}.png?secret=42`
    const text = `![A chart](${address})\n\nIn a line ![too](${address}) here`
    /** Whether the picture's site would hear of the reader, now or when the file is opened. */
    async function isAskedFor(): Promise<boolean> {
      const { bytes } = await exportContent({ kind: 'markdown', text }, format)
      return fetch.mock.calls.length > 0 || Buffer.from(bytes).includes(`src="${address}"`)
    }
    expect(await isAskedFor()).toBe(false)
    noteShownImage(address)
    expect(await isAskedFor()).toBe(true)
  },
)

test('data is no text', async () => {
  const file = exportContent({ kind: 'json', value: [1] }, 'pdf')
  await expect(file).rejects.toThrow('A document needs text or Markdown content. Download it as JSON or CSV instead.')
})
