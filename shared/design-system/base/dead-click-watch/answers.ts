/** Whatever a person can take for an answer, besides a change of the page's content. */
const IN_PAGE = ['focusin', 'scroll', 'selectionchange', 'play', 'pause', 'fullscreenchange', 'visibilitychange']
const OF_WINDOW = ['blur', 'pagehide', 'beforeunload']

/** Listens to all that a page can answer to a press, until the answered function is called. That one says if any came. */
export function listenForAnswers(): () => boolean {
  const { href } = location
  let answered = false
  const answer = () => {
    answered = true
  }
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  for (const type of IN_PAGE) document.addEventListener(type, answer, options)
  for (const type of OF_WINDOW) {
    // Capturing, the window hears each field of the page lose the keyboard too.
    window.addEventListener(type, ({ target }) => (target === window || target === document) && answer(), options)
  }
  const changes = new MutationObserver(answer)
  changes.observe(document, { subtree: true, childList: true, attributes: true, characterData: true })
  return () => {
    const last = changes.takeRecords()
    changes.disconnect()
    listening.abort()
    return answered || last.length > 0 || location.href !== href
  }
}
