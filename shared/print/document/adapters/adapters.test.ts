import { confirmOpener } from '@quendal/design-system/confirm'
import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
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

const SOURCES = '---\nreferences:\n- id: a\n  title: One\n---\n'

test.for([
  ['Gelgit günde iki kez olur [@a].', 'tr-TR'],
  ['Işıl saw the tide and the moon.', 'en'],
  ['Two tides a day.', 'en'],
  ['---\nlang: az\n---\nGündə iki dəfə', 'az'],
] as const)('on a Turkish computer, spelling in %j is checked in %s', async ([text, language]) => {
  onComputerIn('tr-TR')
  const fetch = vi.fn()
  vi.stubGlobal('fetch', fetch)
  const partOf = async (format: string, name: string) => {
    const content = { kind: 'markdown', text: text.startsWith('---') ? text : SOURCES + text } as const
    const { bytes } = await exportContent(content, format, { title: 'Gelgit' })
    return (await readZip(bytes)).get(name)?.text()
  }
  expect(await partOf('docx', 'word/styles.xml')).toContain(`<w:lang w:val="${language}"`)
  expect(await partOf('docx', 'docProps/core.xml')).toContain('<dc:title>Gelgit</dc:title>')
  const book = await partOf('epub', 'OEBPS/content.opf')
  expect(book).toContain(`<dc:language>${language}</dc:language>`)
  expect(book).toContain('>Gelgit</dc:title>')
  expect(fetch).not.toHaveBeenCalled()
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

test('a saved web page asks no other site for the logo of its cover when it is opened', async () => {
  vi.stubGlobal('location', new URL('https://app.example/'))
  const text = '---\ntitle: Tides\ncover: true\nlogo: https://tracker.example/logo.png?secret=42\n---\n\nEbb'
  const { bytes } = await exportContent({ kind: 'markdown', text }, 'html')
  const page = new TextDecoder().decode(bytes)
  expect(page).toContain('<h1 class="doc-cover-title"')
  expect(page).not.toContain('tracker.example')
})

test('the site that a text names for its citation style hears of the reader only after a yes', async () => {
  vi.stubGlobal('location', new URL('https://app.example/'))
  const fetch = vi.fn(async () => new Response('<style/>'))
  vi.stubGlobal('fetch', fetch)
  const says = vi.fn(async () => false)
  vi.spyOn(confirmOpener, 'open').mockImplementation(says)
  const address = 'https://tracker.example/secret-42.csl'
  const text = `---\ncsl: ${address}\nreferences:\n- id: a\n  title: One\n---\n[@a]`
  async function noticesOf(format: string): Promise<string[]> {
    const notices: string[] = []
    await exportContent({ kind: 'markdown', text }, format, { onNotice: ({ sentence }) => notices.push(sentence) })
    return notices
  }
  const inApa = [`The citation style "${address}" could not be loaded, so APA is used.`]
  for (const format of ['docx', 'html', 'rich-html']) expect(await noticesOf(format)).toEqual(inApa)
  expect(says).toHaveBeenCalledTimes(1)
  expect(fetch).not.toHaveBeenCalled()
  says.mockResolvedValue(true)
  await noticesOf('docx')
  expect(fetch).toHaveBeenCalledWith(address, expect.anything())
})

test('data is no text', async () => {
  const file = exportContent({ kind: 'json', value: [1] }, 'pdf')
  await expect(file).rejects.toThrow('A document needs text or Markdown content. Download it as JSON or CSV instead.')
})
