// The patterns that read failures and notices meet texts from outside, of any length. So each must cost in step
// with that length: none may start again inside a run that it has just read in vain. Most of the look-behinds in
// them are there for this alone; `hostile-texts.page.bench.tsx` shows one that is missing. WebKit tries a
// look-behind at every place of the text, so one that can read far back needs a look-ahead in front of it.

/** The text as a pattern that matches only itself. */
export function escapeRegExp(text: string): string {
  return text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
}

/** A group that matches any one of these patterns. */
export function anyOf(patterns: readonly (string | RegExp)[]): string {
  return `(?:${patterns.map((pattern) => (typeof pattern === 'string' ? pattern : pattern.source)).join('|')})`
}

/** The words of a list that is written with blanks or line breaks between them. */
export function wordList(words: string): string[] {
  return words.trim().split(/\s+/)
}

export const EMAIL_ADDRESSES = /(?<![\w.%+-])[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}/gi

export function fileNamesWith(extensions: readonly string[]): RegExp {
  return new RegExp(String.raw`(?<![\w-]\.?)[\w-]+(?:\.[\w-]+)*\.${anyOf(extensions)}\b`, 'gi')
}
