/*
 * Fits the text writers to the engine interface, checking the signal at the start of each build.
 * Most content goes straight to `exportText`; plain text made from Markdown and pages made from
 * text need a heavier module, which is loaded during the build.
 */
import { loadChunk } from '@quendal/kit/chunk-loading'
import { fencedBlock } from '@quendal/rich-content/copy/ai-envelope'
import { artifactOf, type ExportEngine, MIME, throwIfCanceled } from './export-format'
import { exportText, type TextFormat } from './export-text'

/** An engine for what is written at once. */
export const textEngine = (format: TextFormat): ExportEngine => ({
  async build(draft, options, signal) {
    throwIfCanceled(signal)
    return exportText(draft, format, options)
  },
})

export const plainTextEngine: ExportEngine = {
  async build(draft, options, signal) {
    throwIfCanceled(signal)
    const { payload } = draft
    // Markdown has to be parsed first, since `exportText` would leave its markup in the plain
    // text.
    if (payload.kind !== 'markdown') return exportText(draft, 'plain', { filename: options.filename })
    const { markdownPlainText } = await loadChunk(() => import('./rich-html-engine'))
    const plainText = await markdownPlainText(payload.text, options, signal)
    // Loading and parsing take time, in which the export may have been canceled.
    throwIfCanceled(signal)
    return artifactOf(draft, {
      format: 'plain',
      plainText,
      filename: options.filename ?? 'export.txt',
      mime: MIME.text,
    })
  },
}

export const markdownEngine: ExportEngine = {
  async build(draft, options, signal) {
    throwIfCanceled(signal)
    const { payload } = draft
    // Only text with a known language is fenced. Tables, Markdown and text without a language take
    // the usual way.
    if (payload.kind !== 'text' || !payload.language) return exportText(draft, 'markdown', options)
    return artifactOf(draft, {
      format: 'markdown',
      plainText: fencedBlock(payload.text, payload.language),
      filename: options.filename ?? 'export.md',
      mime: MIME.markdown,
    })
  },
}

export const htmlPageEngine: ExportEngine = {
  async build(draft, options, signal) {
    throwIfCanceled(signal)
    // True for the kinds `text` and `markdown`. Rows and other values become a table or a `<pre>`
    // block.
    if (!('text' in draft.payload)) return exportText(draft, 'html', { filename: options.filename })
    const { documentHtmlEngine } = await loadChunk(() => import('../../document/adapters'))
    return documentHtmlEngine.build(draft, options, signal)
  },
}
