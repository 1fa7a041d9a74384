import type { DocumentNotice } from '../settings/document-notice'
import type { DocumentFormat } from './document-formats'
import type { DocumentParts, WritingOptions, WrittenDocument } from './write-document'

/** What the worker is asked once. */
export interface WritingRequest {
  readonly format: DocumentFormat
  readonly parts: DocumentParts
  /** Where the page lies, and its fonts beside it. */
  readonly page: string
}

export type WritingAnswer =
  | { readonly at: 'begun' }
  | { readonly at: 'page'; readonly page: number }
  | { readonly at: 'notice'; readonly notice: DocumentNotice }
  | { readonly at: 'written'; readonly written: WrittenDocument }
  | { readonly at: 'failed'; readonly message: string }

function startWorker(): Worker | undefined {
  try {
    return new Worker(new URL('./writing-worker.ts', import.meta.url), { type: 'module' })
  } catch {
    // The page then writes by itself.
    return undefined
  }
}

interface WorkerOptions extends Omit<WritingOptions, 'fonts'> {
  readonly signal?: AbortSignal | undefined
}

/**
 * Writes the file beside the page, which a book would else hold up for half a minute. Answers nothing where no worker
 * could begin, as in a frame that may load none.
 */
export async function writeInWorker(
  format: DocumentFormat,
  parts: DocumentParts,
  { onNotice, onPage, signal }: WorkerOptions,
): Promise<WrittenDocument | undefined> {
  const worker = startWorker()
  if (!worker) return undefined
  const { promise, resolve, reject } = Promise.withResolvers<WrittenDocument | undefined>()
  let hasBegun = false
  const stop = () => reject(signal?.reason)
  signal?.addEventListener('abort', stop)
  worker.addEventListener('message', ({ data }: MessageEvent<WritingAnswer>) => {
    if (data.at === 'begun') hasBegun = true
    else if (data.at === 'page') onPage?.(data.page)
    else if (data.at === 'notice') onNotice(data.notice)
    else if (data.at === 'written') resolve(data.written)
    else reject(new Error(data.message))
  })
  worker.addEventListener('error', (event) => {
    event.preventDefault()
    if (hasBegun) reject(new Error(event.message || 'The part that writes this file broke off.'))
    else resolve(undefined)
  })
  try {
    const request: WritingRequest = { format, parts, page: document.baseURI }
    worker.postMessage(request)
    return await promise
  } finally {
    signal?.removeEventListener('abort', stop)
    worker.terminate()
  }
}
