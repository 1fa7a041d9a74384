import type { Element } from 'hast'

/** Gives the address that an attribute may have, or the empty text to refuse it. */
export type UrlTransform = (address: string, attribute: string, element: Readonly<Element>) => string

/** Attributes that hold an address, on whichever element they stand. */
export const URL_ATTRIBUTES = [
  'href',
  'src',
  'cite',
  'action',
  'formAction',
  'poster',
  'data',
  'longDesc',
  'ping',
  'xLinkHref',
] as const

const LINK_SCHEMES = new Set(['http', 'https', 'mailto', 'tel'])
const PICTURE_SCHEMES = new Set(['http', 'https', 'blob'])
const DATA_PICTURE = /^data:image\/[\w.+-]+[;,]/i

/** In lower case; nothing for a relative address. Browsers pass over white space in it, so it doesn't count here either. */
export function schemeOf(address: string): string | undefined {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what browsers pass over.
  const [, scheme] = /^([a-z][a-z\d+.-]*):/i.exec(address.replace(/[\u0000-\u0020\u007f-\u00a0]/g, '')) ?? []
  return scheme?.toLowerCase()
}

const isPicture = ({ tagName }: Readonly<Element>, attribute: string) => attribute === 'src' && tagName === 'img'

const ruleFor =
  ({ dataImages, personWords }: { dataImages: boolean; personWords: boolean }): UrlTransform =>
  (address, attribute, element) => {
    const scheme = schemeOf(address)
    if (isPicture(element, attribute)) {
      const isAllowed = scheme === undefined || PICTURE_SCHEMES.has(scheme)
      return isAllowed || (dataImages && DATA_PICTURE.test(address)) ? address : ''
    }
    // A person who writes "see a/b" in brackets means no address of ours.
    const isAllowed = scheme === undefined ? !personWords || address.startsWith('#') : LINK_SCHEMES.has(scheme)
    return isAllowed ? address : ''
  }

const RULES = [false, true].map((personWords) =>
  [false, true].map((dataImages) => ruleFor({ dataImages, personWords })),
)

/** Always the same function for the same options, since parsed texts are kept by it. */
export function urlTransformFor(options: {
  readonly dataImages: boolean
  readonly personWords: boolean
}): UrlTransform {
  return RULES[Number(options.personWords)]?.[Number(options.dataImages)] ?? ruleFor(options)
}
