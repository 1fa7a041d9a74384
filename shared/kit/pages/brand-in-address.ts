/** What a copy for one app calls itself on its pages, in place of the application's own name and icon. */
export interface PageBrand {
  readonly name: string
  /** The path of a picture among the copy's own files. */
  readonly icon: string
}

const NAME_FIELD = 'brand-name'
const ICON_FIELD = 'brand-icon'

/** For the query of each page's address, so that the page's first picture has them already. */
export const brandFields = ({ name, icon }: PageBrand) => ({ [NAME_FIELD]: name, [ICON_FIELD]: icon })

/** Null on the pages of the general application. */
export function brandInAddress(search: string): PageBrand | null {
  const query = new URLSearchParams(search)
  const [name, icon] = [query.get(NAME_FIELD), query.get(ICON_FIELD)]
  // An address with a host would be fetched from there.
  return name && icon && /^\/[^/\\]/.test(icon) ? { name, icon } : null
}
