import { elementsIn } from './unclobbered'

/** Engines draw a small sign in the place of a picture that never came. Its description says more. */
export function describeLostPictures(page: Document): void {
  for (const element of elementsIn(page, 'img')) {
    const { complete, naturalWidth, naturalHeight, alt } = element as HTMLImageElement
    if (complete && naturalWidth + naturalHeight > 0) continue
    // An element of the page could have taken the name of the method that makes one there.
    const words = Object.assign(document.createElement('span'), { textContent: alt })
    words.style.fontStyle = 'italic'
    // Two that had lines of their own would else be one word.
    if (getComputedStyle(element).display === 'block') words.style.display = 'block'
    element.replaceWith(words)
  }
}
