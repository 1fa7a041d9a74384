// No page can change what the browser says of the person's preferences and pointer. So the stage rewrites the
// questions instead, in style sheets and in `matchMedia`, and the pieces need no rules for the gallery's sake.

const YES = '(min-width: 0px)'
const NO = '(max-width: 0px)'

/** Makes these media features, such as `{ hover: 'none' }`, read so for the rest of the page's life. */
export function pretendMedia(features: Readonly<Record<string, string>>): void {
  const answered = (text: string) =>
    text.replace(/\(\s*([a-z-]+)\s*(?::\s*([a-z-]+)\s*)?\)/g, (question, feature: string, value?: string) => {
      if (!Object.hasOwn(features, feature)) return question
      const holds = value ? features[feature] === value : features[feature] !== 'none'
      return holds ? YES : NO
    })

  const realMatchMedia = window.matchMedia.bind(window)
  window.matchMedia = (query) => realMatchMedia(answered(query))

  const rewriteSheets = () => {
    for (const sheet of document.head.querySelectorAll('style')) {
      const rewritten = sheet.textContent.replace(/@media[^{]+/g, answered)
      if (rewritten !== sheet.textContent) sheet.textContent = rewritten
    }
  }
  rewriteSheets()
  new MutationObserver(rewriteSheets).observe(document.head, { childList: true, subtree: true })
}
