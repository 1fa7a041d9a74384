/*
 * Makes formatted HTML and plain text from Markdown with one converter that is loaded on first use
 * and kept on `globalThis`. Each caller waits for the converter, parses the Markdown, and takes a
 * fragment, plain text or both from the parsed result. A formatted copy checks the signal before
 * loading and again after parsing, so that a canceled copy ends in an error and not in an
 * artifact.
 */
import type { createMarkdownHtmlEngine } from '../../copy-html'
import { TransferError } from '../transfer-error'
import { artifactOf, type EngineOptions, type ExportEngine, MIME, throwIfCanceled } from './export-format'

type MarkdownHtmlEngine = ReturnType<typeof createMarkdownHtmlEngine>

/**
 * `Symbol.for` answers the same symbol to every copy of this module, where a plain `Symbol()`
 * would give each copy a slot of its own.
 */
const SLOT = Symbol.for('quendal.brivel.operate.markdown-html-engine')
const slots = globalThis as { [SLOT]?: Promise<MarkdownHtmlEngine> | undefined }

/** One engine for all copies of this module in a page. After a failed load the next call loads again. */
export function loadMarkdownHtmlEngine(): Promise<MarkdownHtmlEngine> {
  const known = slots[SLOT]
  if (known) return known
  const loading = import('../../copy-html').then((copyHtml) => copyHtml.createMarkdownHtmlEngine())
  // The promise is stored before it settles, so calls made during the load share it.
  slots[SLOT] = loading
  loading.catch(() => {
    // Only this load's own entry is cleared, never a newer one. Callers still see the failure
    // through the returned promise.
    if (slots[SLOT] === loading) slots[SLOT] = undefined
  })
  return loading
}

const parseOptions = ({ onNotice, assets }: EngineOptions, signal: AbortSignal) => ({
  signal,
  ...(onNotice && { onNotice }),
  ...(assets && { assets }),
})

export async function markdownPlainText(
  markdown: string,
  options: EngineOptions,
  signal: AbortSignal,
): Promise<string> {
  const engine = await loadMarkdownHtmlEngine()
  return engine.plainText(await engine.parse(markdown, parseOptions(options, signal)))
}

/** "Copy formatted": HTML that keeps its looks in a letter or a mail. */
export const richHtmlEngine: ExportEngine = {
  async build(draft, options, signal) {
    throwIfCanceled(signal)
    const { payload } = draft
    if (payload.kind !== 'markdown') {
      throw new TransferError(
        'unsupported-format',
        'Formatted copy needs Markdown content. Copy it as plain text instead.',
      )
    }
    const engine = await loadMarkdownHtmlEngine()
    const parsed = await engine.parse(payload.text, parseOptions(options, signal))
    throwIfCanceled(signal)
    const { skin = 'inline', profile = 'generic', filename = 'export.html' } = options
    return artifactOf(draft, {
      format: 'rich-html',
      plainText: engine.plainText(parsed),
      html: engine.fragment(parsed, { skin, profile }),
      filename,
      mime: MIME.html,
    })
  },
}

/** What a host registers as `loadMarkdownToCopyHtml`. */
export async function loadMarkdownToCopyHtml(): Promise<(markdown: string) => Promise<string>> {
  const engine = await loadMarkdownHtmlEngine()
  return async (markdown) => engine.fragment(await engine.parse(markdown), { skin: 'inline' })
}
