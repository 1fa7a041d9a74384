import { contentStartOf } from './markup'

const PARTS = [/^\s*<!doctype html/i, /<html/i, /<\/html>/i, /<head/i, /<\/head>/i, /<body/i, /<\/body>/i]

/** Whether the text is a page of its own, not a piece of one. */
export const isWholeHtmlDocument = (text: string | null | undefined): text is string =>
  Boolean(text) && PARTS.every((part) => part.test(text ?? ''))

const DOCUMENT_HEAD =
  '<head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"></head>'

/** The text as a page with a head. One that has a head already is left as it is. */
export function ensureHtmlDocument(text: string): string {
  if (/<head[\s>]/i.test(text)) return text
  const rest = text.replace(/^\s*<!doctype[^>]*>/i, '')
  const start = contentStartOf(rest, 'html')
  if (start !== undefined) return `<!DOCTYPE html>${rest.slice(0, start)}${DOCUMENT_HEAD}${rest.slice(start)}`
  const body = /<body[\s>]/i.test(rest) ? rest : `<body>${rest}</body>`
  return `<!DOCTYPE html><html>${DOCUMENT_HEAD}${body}</html>`
}

/** Whether there is any markup in the text. */
export const looksLikeHtml = (text: string): boolean => /<[a-z][\w-]*(?:\s[^<>]*)?\/?>/i.test(text)

/** The page with more markup at the start of its head. Without a head it stays as it is. */
export function withHeadStart(html: string, markup: string): string {
  const start = contentStartOf(html, 'head')
  return start === undefined ? html : html.slice(0, start) + markup + html.slice(start)
}
