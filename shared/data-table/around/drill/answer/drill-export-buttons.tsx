/*
 * Hands an answer over in three ways: as text on the clipboard, as CSV on the clipboard, or as a
 * CSV file. The buttons share one status text, so a new message replaces the last. Both copy
 * buttons go through one function that waits for the clipboard and then reports success or
 * refusal, while the download reports as soon as the file is handed over.
 */
import {
  answerAsCsv,
  answerAsText,
  csvFileName,
  type ExportedAnswer,
} from '@quendal/data-table/rules/drill/export-answer'
import { Button } from '@quendal/design-system/control-button'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { downloadFile } from '@quendal/kit/download'
import { useState } from 'react'

interface DrillExportButtonsProps extends ExportedAnswer {
  title: string
}

/** Takes the answer away, as text for people or as a table for a sheet. */
export function DrillExportButtons({ title, ...answer }: DrillExportButtonsProps) {
  const [said, setSaid] = useState('')
  // The caller builds the text on the click, so rendering formats nothing. `what` opens the
  // message: 'CSV' gives 'CSV copied'.
  const copy = async (what: string, text: string) => {
    const isCopied = await copyTextToClipboard(text)
    setSaid(isCopied ? `${what} copied` : `${what} could not be copied — the browser refused the clipboard`)
  }
  const download = () => {
    downloadFile(csvFileName(title), answerAsCsv(answer), 'text/csv;charset=utf-8')
    setSaid('CSV downloaded')
  }
  return (
    <span data-orvek-drill-export="" className="inline-flex min-w-0 flex-wrap items-center gap-1">
      <output className="text-footnote text-muted-foreground">{said}</output>
      <Button
        variant="quiet"
        size="sm"
        data-orvek-drill-export-action="text"
        onClick={() => copy('Answer', answerAsText(title, answer))}
      >
        Copy
      </Button>
      <Button
        variant="quiet"
        size="sm"
        data-orvek-drill-export-action="csv"
        onClick={() => copy('CSV', answerAsCsv(answer))}
      >
        Copy CSV
      </Button>
      <Button variant="quiet" size="sm" data-orvek-drill-export-action="download" onClick={download}>
        Download CSV
      </Button>
    </span>
  )
}
