import { loadChunk } from '@quendal/kit/chunk-loading'
import { downloadFile, smallFileBase } from '@quendal/kit/download'
import { toast } from '@quendal/kit/notify'
import { useRef, useState } from 'react'

export interface SavePdfOptions {
  /** Names the view in the log. */
  readonly view: string
  /** The artifact's title, by which the file is named. */
  readonly title: string | null | undefined
  /** The file's name where there is no title. */
  readonly fallback: string
  readonly orientation?: 'portrait' | 'landscape'
}

/** Saves a part of an artifact as a PDF, as it is drawn at that moment. */
export function useSavePdf({ view, title, fallback, orientation = 'portrait' }: SavePdfOptions) {
  const [saving, setSaving] = useState(false)
  const isRunning = useRef(false)

  /** A second press while it runs does nothing. */
  async function savePdf(element: HTMLElement | null): Promise<void> {
    if (!element || isRunning.current) return
    isRunning.current = true
    setSaving(true)
    try {
      const { loadCaptureEngine } = await loadChunk(() => import('@quendal/print/capture'))
      const { captureDocumentPdf } = await loadCaptureEngine()
      const pdf = await captureDocumentPdf(element, { orientation })
      downloadFile(`${smallFileBase(title, fallback)}.pdf`, pdf, 'application/pdf')
    } catch (failure) {
      console.error(`[${view}] Print failed:`, failure)
      toast.error('The PDF could not be made')
    } finally {
      isRunning.current = false
      setSaving(false)
    }
  }

  return { saving, savePdf }
}
