// What this folder knows of the page that it runs in. Outside a page there is no document and no path.

/** Marks the header and the cells of a table's column with the field's key. */
export const COLUMN_ATTRIBUTE = 'data-orvek-table-column-id'

export const isPage = () => typeof document !== 'undefined'

export const pagePath = () => (isPage() ? location.pathname : '')

/** The words over a column; its key where the page shows none. */
export function columnTitle(key: string): string {
  if (!isPage()) return key
  const headers = [...document.querySelectorAll(`:is(th, [role="columnheader"])[${COLUMN_ATTRIBUTE}]`)]
  const header = headers.find((element) => element.getAttribute(COLUMN_ATTRIBUTE) === key)
  return header?.textContent.replace(/\s+/g, ' ').trim() || key
}
