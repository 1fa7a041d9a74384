/*
 * Offers every export format that supports a given payload and shows what came out. The same
 * component serves a table and a Markdown answer, and its buttons follow from the payload. A press
 * exports, then downloads or copies, and finally prints the HTML or plain text below the buttons.
 * An error message appears in the same place.
 */
import { Button } from '@quendal/design-system/control-button'
import { copyRichToClipboard } from '@quendal/kit/clipboard'
import { downloadFile } from '@quendal/kit/download'
import { messageOf } from '@quendal/kit/message-of'
import { EXPORT_FORMATS, exportContent, type TransferPayload } from '@quendal/print/export'
import { useState } from 'react'
import { Example } from '../../example'
import { ANSWER } from './markdown-answer'

export const title = 'Print and transfer: files'

/**
 * The path is the id with a slash before it, so quay is read at /quay. Columns start out visible,
 * and the table overrides that where needed.
 */
const column = (id: string, label: string) => ({ id, label, path: `/${id}`, visible: true })

/**
 * Holds values that are awkward to export. A pipe separates cells in a Markdown table, and a
 * leading equals sign starts a formula in a spreadsheet. The hidden column carries a typed cell
 * for the crates, with number and format, and only the first row has one. The PIN stays in the
 * rows; only its column is classed as secret, so leaving it out is up to the export.
 */
const TABLE: TransferPayload = {
  kind: 'rows',
  columns: [
    column('quay', 'Quay'),
    column('crates', 'Crates'),
    { ...column('crates:sheet-cell', ''), visible: false },
    { ...column('pin', 'PIN of the crane'), classification: 'secret' },
  ],
  rows: [
    { quay: 'North | east', crates: 1200, 'crates:sheet-cell': { t: 'n', v: 1200, z: '#,##0' }, pin: 4711 },
    { quay: '=HYPERLINK("https://example.com")', crates: 7, pin: 1234 },
  ],
}

interface ExportsProps {
  readonly title: string
  readonly note: string
  readonly payload: TransferPayload
}

function Exports({ title: heading, note, payload }: ExportsProps) {
  const [shown, setShown] = useState('')

  async function run(format: (typeof EXPORT_FORMATS)[number]): Promise<void> {
    try {
      const file = await exportContent(payload, format.id)
      const { html, plainText } = file.artifact
      // A format with the download mode is saved as a file, even if it has other modes too. The
      // blob is made only on this path. The clipboard gets plain text and HTML together, and the
      // plain text fills both when there is no HTML.
      if (format.modes.includes('download')) downloadFile(file.filename, file.blob(), file.mime)
      else await copyRichToClipboard({ text: plainText, html: html ?? plainText })
      // Reached only after the download call or the copying has gone through, so a failed copy
      // shows its error and not the content.
      setShown(html ?? plainText)
    } catch (error) {
      setShown(messageOf(error))
    }
  }

  // Formats that do not support the payload get no button, so the two examples may offer different
  // ones.
  return (
    <Example title={heading} note={note}>
      {EXPORT_FORMATS.filter(({ supports }) => supports(payload)).map((format) => (
        <Button key={format.id} onClick={() => run(format)}>
          {format.label}
        </Button>
      ))}
      {shown && (
        <pre className="max-h-80 w-full overflow-auto whitespace-pre-wrap wrap-anywhere text-caption">{shown}</pre>
      )}
    </Example>
  )
}

export default function Files() {
  return (
    <>
      <Exports title="A table" note="No file holds the PIN, and no program runs the second quay." payload={TABLE} />
      <Exports
        title="An answer"
        note="“Copy formatted” keeps its headings, tables and colours in a letter."
        payload={{ kind: 'markdown', text: ANSWER }}
      />
    </>
  )
}
