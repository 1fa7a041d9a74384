// Pictures and PDFs of what the page shows. What draws them is loaded when somebody first saves one.
import { browserOnlyLoader, loadWithRecovery } from '@quendal/kit/chunk-loading'
import { pageWindow } from '@quendal/kit/page-window'

export type CaptureEngine = typeof import('./engine')

export async function loadCaptureEngine(): Promise<CaptureEngine> {
  if (!pageWindow()) return browserOnlyLoader('@quendal/brivel/operate/capture')()
  return loadWithRecovery(() => import('./engine'))
}

type MarkdownToPdfBlob = typeof import('./markdown-pdf').markdownToPdfBlob

/** The markdown as a PDF, drawn as its print page shows it. */
export const markdownToPdfBlob: MarkdownToPdfBlob = async (markdown, options) => {
  const pdf = await loadWithRecovery(() => import('./markdown-pdf'))
  return pdf.markdownToPdfBlob(markdown, options)
}
