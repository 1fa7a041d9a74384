import { mayLoadImage } from '@quendal/rich-content/media/shown-images'
import { ofDocument } from './unclobbered'

const PICTURES = 'img, image, source, video, input'
const ADDRESSES = ['src', 'srcset', 'poster', 'href', 'xlink:href']

/** A `srcset` holds several addresses, each with its size. */
const addressesIn = (name: string, value: string) => (name === 'srcset' ? value.split(/[\s,]+/) : [value])

const isHeldBack = (element: Element) =>
  ADDRESSES.some((name) =>
    addressesIn(name, element.getAttribute(name) ?? '').some((address) => address !== '' && !mayLoadImage(address)),
  )

/** Puts its description in the place of each picture that the person has not let through on the screen. */
export function holdBackImages(root: ParentNode): boolean {
  const { querySelectorAll } = root instanceof Document ? Document.prototype : DocumentFragment.prototype
  const pictures = [...(querySelectorAll.call(root, PICTURES) as NodeListOf<Element>)].filter(isHeldBack)
  for (const picture of pictures) picture.replaceWith(picture.getAttribute('alt') ?? '')
  return pictures.length > 0
}

/** The same for a whole page that is still a text. */
export function withShownImages(html: string): string {
  if (!/<(?:img|image|source|video|input)\b/i.test(html)) return html
  const page = new DOMParser().parseFromString(html, 'text/html')
  if (!holdBackImages(page)) return html
  return `<!doctype html>${ofDocument(page, 'documentElement').outerHTML}`
}
