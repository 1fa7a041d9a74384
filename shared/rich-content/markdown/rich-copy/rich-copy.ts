// What copies rich content. It is loaded when the page is idle, or when somebody approaches a copy button.

import { copyRichToClipboard, copyTextToClipboard } from '@quendal/kit/clipboard'
import { openClipboardFallback } from '@quendal/kit/clipboard-fallback'
import { toast } from '@quendal/kit/notify'
import type { ArtifactsInWords } from '@quendal/rich-content/artifacts/in-words'
import { artifactTagsToFences } from '@quendal/rich-content/copy/artifact-fences'
import { type CopyFlavor, defaultCopyFlavor } from '@quendal/rich-content/copy/copy-flavor'
import { markdownToReadableText } from '@quendal/rich-content/copy/readable-text'
import { warnHostMissing } from '@quendal/rich-content/missing'
import { readHostCapability } from '@quendal/rich-content/store'
import { stripThinking } from '@quendal/rich-content/thinking'

export { markdownToReadableText }

type AskedFlavor = CopyFlavor | 'default'

const NOTICES: Readonly<Record<CopyFlavor, string>> = {
  markdown: 'Markdown copied',
  text: 'Content copied',
  formatted: 'Formatted copy',
}

export interface CopyContentOptions {
  readonly includeThinking?: boolean
  /** In place of the usual words; empty or false says nothing. */
  readonly toast?: string | false | null
  /** Puts the artifacts of the plain text into words. */
  readonly inWords?: ArtifactsInWords
}

export function cleanCopyMarkdown(markdown: string, { includeThinking = false }: CopyContentOptions = {}): string {
  return artifactTagsToFences(includeThinking ? markdown : stripThinking(markdown))
}

export function richCopyPlainText(markdown: string, flavor: AskedFlavor, fallback: CopyFlavor = 'markdown'): string {
  const isSource = (flavor === 'default' ? fallback : flavor) === 'markdown'
  return isSource ? artifactTagsToFences(markdown) : markdownToReadableText(markdown)
}

/** The formatted part; nothing for another flavor, or where the host brings no converter. */
export function richCopyHtml(
  markdown: string,
  flavor: AskedFlavor,
  fallback: CopyFlavor = 'markdown',
): Promise<string> | undefined {
  if ((flavor === 'default' ? fallback : flavor) !== 'formatted') return undefined
  const load = readHostCapability('loadMarkdownToCopyHtml')
  if (load) return load().then((convert) => convert(artifactTagsToFences(markdown)))
  warnHostMissing('loadMarkdownToCopyHtml', 'a formatted copy writes plain markdown only')
  return undefined
}

function tellPlain(reason: string): void {
  toast.info('Copied without formatting', { description: reason })
}

interface Written {
  readonly copied: boolean
  /** Whether the person was told that only the plain text was copied. */
  readonly isPlain: boolean
}

async function write(text: string, html?: string | Promise<string>): Promise<Written> {
  let isPlain = false
  const onDegraded = (reason: string) => {
    isPlain = true
    tellPlain(reason)
  }
  const copied = await (html === undefined
    ? copyTextToClipboard(text)
    : copyRichToClipboard({ text, html }, { onDegraded }))
  if (!copied) void openClipboardFallback(text)
  return { copied, isPlain }
}

/** Answers whether the text was copied. One that the browser refuses is offered for copying by hand. */
export const writeClipboardFlavors = async (text: string, html?: string | Promise<string>): Promise<boolean> =>
  (await write(text, html)).copied

export async function copyRichContent(
  markdown: string,
  asked: AskedFlavor = 'default',
  options: CopyContentOptions = {},
): Promise<boolean> {
  const clean = cleanCopyMarkdown(markdown, options)
  const flavor = asked === 'default' ? defaultCopyFlavor() : asked
  // The converter has pictures for some of what the plain text says in words.
  const html = richCopyHtml(clean, flavor)
  const text = richCopyPlainText(flavor === 'markdown' ? clean : (options.inWords?.(clean) ?? clean), flavor)
  const { copied, isPlain } = await write(text, html)
  if (!copied || isPlain) return copied
  if (flavor === 'formatted' && !html) {
    tellPlain('this app cannot copy formatted content')
    return true
  }
  const notice = options.toast === undefined ? NOTICES[flavor] : options.toast
  if (notice) toast.success(notice)
  return true
}
