/** A block that says it is drawn has to show something within this time. */
const DREW_NOTHING_AFTER_MS = 1200
const SEEN = 'img, svg, canvas, video, iframe, input, textarea, select, picture, object, embed, button, table'

const hasSomethingToSee = (element: Element) =>
  /\S/.test(element.textContent ?? '') || element.querySelector(SEEN) !== null
const isBusy = (element: Element) => element.querySelector('[aria-busy="true"]') !== null

/**
 * Tells when the element turns out to be empty, and when something comes into it after that. While a part of it says
 * that it is busy, nothing is judged. The returned function ends the watch.
 */
export function watchDrawing(element: Element, tell: (isEmpty: boolean) => void): () => void {
  let state: 'fresh' | 'busy' | 'empty' = 'fresh'
  let timer = setTimeout(judge, DREW_NOTHING_AFTER_MS)
  const changes = new MutationObserver(look)
  changes.observe(element, {
    childList: true,
    subtree: true,
    characterData: true,
    attributes: true,
    attributeFilter: ['aria-busy'],
  })
  function end(): void {
    clearTimeout(timer)
    changes.disconnect()
  }
  function judge(): void {
    if (isBusy(element)) state = 'busy'
    else if (hasSomethingToSee(element)) end()
    else {
      state = 'empty'
      tell(true)
    }
  }
  function look(): void {
    if (state === 'busy' && !isBusy(element)) {
      state = 'fresh'
      timer = setTimeout(judge, DREW_NOTHING_AFTER_MS)
    } else if (state === 'empty' && hasSomethingToSee(element) && !isBusy(element)) {
      end()
      tell(false)
    }
  }
  return end
}
