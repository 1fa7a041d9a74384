/*
 * Edits a Markdown text and shows its export as a web page beside it. Every change of the text
 * starts a pause, after which the HTML export fills the frame. The format buttons export the same
 * current text on demand, download the file and report its size or the error below. The copy bar
 * at the end works on that text as well.
 */
import { Button } from '@quendal/design-system/control-button'
import { messageOf } from '@quendal/kit/message-of'
import { CopyButtons } from '@quendal/print/copy-buttons'
import { DOCUMENT_FORMATS, type DocumentFormat } from '@quendal/print/document/export/document-formats'
import { downloadDocumentExport, exportDocument } from '@quendal/print/document/export/export-document'
import { useEffect, useState } from 'react'
import ANSWER from '../../../../local-platform/demo/answers/document.md?raw'
import { Example } from '../../example'

export const title = 'Documents'

/**
 * The page is exported only after 300 ms without a change, and not for every key.
 */
const WRITING_PAUSE_MS = 300

export default function Documents() {
  const [text, setText] = useState(ANSWER)
  const [page, setPage] = useState('')
  const [told, setTold] = useState('')

  useEffect(() => {
    // Typing three letters within the pause sets three timers, but the cleanup clears the first
    // two, so one export runs with the latest text. The first rendering goes through the same
    // pause, and the frame is empty until then.
    const timer = setTimeout(async () => {
      const { bytes } = await exportDocument(text, 'html')
      // The export delivers bytes for every format. TextDecoder reads them as UTF-8 by default,
      // and the frame needs a string.
      setPage(new TextDecoder().decode(bytes))
    }, WRITING_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [text])

  // One try surrounds both export and download, so a failure in either replaces the report with
  // its message and no rejection reaches the click handler.
  async function save(format: DocumentFormat): Promise<void> {
    try {
      const file = await exportDocument(text, format)
      downloadDocumentExport(file)
      // Compared with undefined because not every format has pages. A file of 2048 bytes with 3
      // pages reads "2048 bytes, 3 pages"; without a count, the part after the comma is left out.
      const pages = file.pageCount === undefined ? '' : `, ${file.pageCount} pages`
      const notices = file.notices.map(({ message, remedy }) => `${message} ${remedy}`)
      // The file comes first and each notice follows on its own line. The output element keeps
      // these line breaks through whitespace-pre-wrap.
      setTold([`${file.fileName}: ${file.bytes.length} bytes${pages}`, ...notices].join('\n'))
    } catch (error) {
      setTold(messageOf(error))
    }
  }

  return (
    <>
      <Example title="A text and its web page" note="Change the text: the page follows, with its notes and citations.">
        <div className="grid w-full gap-3 md:grid-cols-2">
          <textarea
            aria-label="The text"
            value={text}
            onChange={({ target }) => setText(target.value)}
            className="h-112 w-full resize-none rounded-md border bg-transparent p-2 font-mono text-caption"
          />
          <iframe title="The web page" srcDoc={page} sandbox="" className="h-112 w-full rounded-md border bg-white" />
        </div>
        {DOCUMENT_FORMATS.map(({ format, label }) => (
          <Button key={format} onClick={() => save(format)}>
            {label}
          </Button>
        ))}
        {told && <output className="w-full whitespace-pre-wrap wrap-anywhere text-caption">{told}</output>}
      </Example>
      <Example title="The bar of an answer" note="Copies the text, prints it, and saves it as a file.">
        <CopyButtons label="Answer" human={text} />
      </Example>
    </>
  )
}
