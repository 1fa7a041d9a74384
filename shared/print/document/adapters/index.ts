// The document formats as engines of the export. The writers are loaded when a document is first built.
import { typingLocale } from '@quendal/kit/format-time/display-settings'
import { fencedBlock } from '@quendal/rich-content/copy/ai-envelope'
import { mayLoadImage } from '@quendal/rich-content/media/shown-images'
import { artifactOf, type ExportEngine, MIME, throwIfCanceled } from '../../export/formats/export-format'
import { loadMarkdownHtmlEngine } from '../../export/formats/rich-html-engine'
import type { TransferDraft } from '../../export/payload'
import { TransferError } from '../../export/transfer-error'
import type { DocumentFormat } from '../export/document-formats'
import { isMostlyEnglish } from '../fonts/hyphenation'
import { loadPart } from '../load-part'
import { askForStyle } from './ask-for-style'

function draftMarkdown({ payload }: TransferDraft): string {
  if (payload.kind === 'markdown') return payload.text
  if (payload.kind === 'text') return payload.language ? fencedBlock(payload.text, payload.language) : payload.text
  throw new TransferError(
    'unsupported-format',
    'A document needs text or Markdown content. Download it as JSON or CSV instead.',
  )
}

/** Answers name no language. Word underlines each word that the one of the file doesn't have. */
function guessedLanguage(text: string): string | undefined {
  const isEnglish = !/[^\P{L}A-Za-z]/u.test(text) || isMostlyEnglish(text)
  return isEnglish ? undefined : typingLocale('days')
}

export const documentEngine = (format: DocumentFormat): ExportEngine => ({
  async build(draft, { filename, title, onNotice, onPage }, signal) {
    throwIfCanceled(signal)
    const plainText = draftMarkdown(draft)
    const { exportDocument, defaultImageLoader } = await loadPart(() => import('../export/export-document'))
    const file = await exportDocument(plainText, format, {
      signal,
      ...(onPage && { onPage }),
      ...(title && { title }),
      // A PDF would also be hyphenated by the rules of a language that is only guessed.
      ...(format !== 'pdf' && { lang: guessedLanguage(plainText) }),
      mayLoadStyle: (address) => askForStyle(address, signal),
      imageLoader: async (address) => (mayLoadImage(address) ? defaultImageLoader(address) : null),
      ...(filename && { fileName: filename.replace(/\.[a-z\d]+$/i, '') }),
      ...(onNotice && {
        onNotice: ({ code, message, remedy }) => onNotice({ code, sentence: message, remedy }),
      }),
    }).catch((failure: unknown) => {
      // Whatever it broke off with, that it was called off says more.
      throwIfCanceled(signal)
      throw failure
    })
    throwIfCanceled(signal)
    return artifactOf(draft, { format, plainText, filename: file.fileName, mime: file.mime, bytes: file.bytes })
  },
})

/** Text and markdown as a whole web page. */
export const documentHtmlEngine: ExportEngine = {
  async build(draft, { filename = 'export.html', title, onNotice, assets }, signal) {
    throwIfCanceled(signal)
    const engine = await loadMarkdownHtmlEngine()
    const parsed = await engine.parse(draftMarkdown(draft), {
      signal,
      ...(title && { title }),
      ...(onNotice && { onNotice }),
      ...(assets && { assets }),
    })
    const html = engine.document(parsed)
    return artifactOf(draft, { format: 'html', plainText: engine.plainText(parsed), html, filename, mime: MIME.html })
  },
}
