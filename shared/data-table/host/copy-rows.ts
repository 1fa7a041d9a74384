import type { ReadProgress } from '@quendal/design-system/copy-buttons'
import { copyWhenRead } from '@quendal/kit/clipboard'
import { numberToType } from '@quendal/kit/decimal-sign'
import { countedNoun } from '@quendal/kit/format'
import { type NoticeId, tellFailure, toast } from '@quendal/kit/notify'
import { tellRowsRead } from '@quendal/print/copy-buttons/run-export'
import { exportContent } from '@quendal/print/export/formats/export-content'
import { type SheetPayload, withNumbersAs } from './sheet-payload'

interface RowsInText {
  readonly text: string
  readonly count: number
}

/**
 * The rows as a table for spreadsheets, with numbers as the person's computer writes them: where a comma is usual, its
 * spreadsheets take "3.05" for a day in May.
 */
export async function sheetText(sheet: SheetPayload): Promise<RowsInText> {
  const { artifact } = await exportContent(withNumbersAs(sheet, numberToType), 'tsv')
  return { text: artifact.plainText, count: sheet.rows.length }
}

/** Copies rows as a text. Called right in the press; reading them may take long, be stopped, or fail. */
export async function copyRows(read: (progress: ReadProgress) => Promise<RowsInText>): Promise<void> {
  const stop = new AbortController()
  const { signal } = stop
  let notice: NoticeId | undefined
  async function readText() {
    const tell = (done: number, total: number) => {
      if (!signal.aborted) notice = tellRowsRead(done, total, stop, notice)
    }
    const notes: string[] = []
    const { text, count } = await read({ signal, tell, note: (sentence) => notes.push(sentence) })
    signal.throwIfAborted()
    return { text, successMessage: [`Copied ${countedNoun(count, 'row')}`, ...notes].join('. ') }
  }
  try {
    await copyWhenRead(readText())
  } catch (error) {
    if (signal.aborted) toast.message('Stopped. Nothing was copied.')
    else await tellFailure(error)
  } finally {
    if (notice !== undefined) toast.dismiss(notice)
  }
}
