const PARTS = [/^\s*<!doctype html/i, /<html/i, /<\/html>/i, /<head/i, /<\/head>/i, /<body/i, /<\/body>/i]

/** Whether the text is a page of its own, not a piece of one. */
export const isWholeHtmlDocument = (text: string | null | undefined): text is string =>
  Boolean(text) && PARTS.every((part) => part.test(text ?? ''))
