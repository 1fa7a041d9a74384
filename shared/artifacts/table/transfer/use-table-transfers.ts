import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { notifyCopyResult, useClipboard } from '@quendal/kit/clipboard'
import { messageOf } from '@quendal/kit/message-of'
import { toast } from '@quendal/kit/notify'
import { useBlockSaveTargets } from '@quendal/rich-content/blocks/app-bindings/contacts'
import { useState } from 'react'
import type { TakenTable } from './table-files'

/** The code that writes files. It doesn't load for people who only read a table. */
export const tableFiles = /* @__PURE__ */ createDeferredLoader(() => import('./table-files'))

/** Runs it. When it fails, the person is told why, or else these words. */
async function told(words: string, run: () => unknown): Promise<boolean> {
  try {
    await run()
    return true
  } catch (failure) {
    console.error(`[table] ${words}`, failure)
    toast.error(messageOf(failure) || words)
    return false
  }
}

/** The ways in which a table leaves its answer. */
export function useTableTransfers(take: () => TakenTable) {
  const { copyText } = useClipboard({ notify: notifyCopyResult })
  const saveToNotes = useBlockSaveTargets()?.saveToNotes
  const [lastCopied, setLastCopied] = useState<string>()

  async function copy(format: string, label: string): Promise<boolean> {
    let text = ''
    const isWritten = await told('The table could not be copied', async () => {
      const taken = take()
      text = await (await tableFiles.load()).tableText(taken, format)
    })
    const isCopied = isWritten && (await copyText(text, `Table copied (${label})`))
    if (isCopied) setLastCopied(format)
    return isCopied
  }

  return {
    copy,
    lastCopied,
    download: (format: string) =>
      told('The table could not be downloaded', async () => (await tableFiles.load()).downloadTable(take(), format)),
    print: () => told('The table could not be printed', async () => (await tableFiles.load()).printTable(take())),
    saveToNotes:
      saveToNotes &&
      (() => {
        const { markdown, title = 'Table' } = take()
        return saveToNotes(title, markdown)
      }),
  }
}
