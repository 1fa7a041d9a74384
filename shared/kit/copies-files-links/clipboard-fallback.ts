import { createKitOpener } from '@quendal/kit/opener'

interface ClipboardFallbackRequest {
  /** What is to be copied by hand. Never empty. */
  readonly text: string
  readonly title?: string
  readonly description?: string
}

export const clipboardFallbackOpener = /* @__PURE__ */ createKitOpener<ClipboardFallbackRequest, void>(
  'quendal.kit.clipboard-fallback-opener',
  {
    hostHint: '<ClipboardFallbackHost /> from @quendal/design-system',
    dedupeKey: ({ text }) => text,
  },
)

/** Shows a text that the browser refused to copy, for the person's own keys. Ends when they close it. */
export async function openClipboardFallback(
  text: string,
  words?: Omit<ClipboardFallbackRequest, 'text'>,
): Promise<void> {
  if (text !== '') await clipboardFallbackOpener.open({ ...words, text })
}

export const hasClipboardFallbackHost = (): boolean => clipboardFallbackOpener._hasHost()
