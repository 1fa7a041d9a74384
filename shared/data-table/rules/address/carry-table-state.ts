import { ANY_TABLE, tableKey } from './address-ids'

const NOT_CARRIED = ['row', 'window']

/** Search and filters may name people. Only the page's own addresses learn of them. */
function isOwnAddress(href: string, page: string): boolean {
  if (!URL.canParse(href, page)) return false
  const [target, own] = [new URL(href, page), new URL(page)]
  return target.protocol === own.protocol && target.host === own.host
}

/** The link with the table's state, so that the page it leads to can lead back to the same table. */
export function carryTableState(
  href: string,
  params: URLSearchParams,
  id: string,
  page: string = location.href,
): string {
  const left = NOT_CARRIED.map((name) => tableKey(id, name))
  const carried = [...params].filter(([key]) => key.startsWith(tableKey(id, '')) && !left.includes(key))
  // A fragment alone is a place on this page, which keeps its address.
  if (carried.length === 0 || href === '' || href.startsWith('#') || !isOwnAddress(href, page)) return href
  const [, path = '', query = '', fragment = ''] = /^([^?#]*)(\?[^#]*)?(#.*)?$/s.exec(href) ?? []
  const own = new URLSearchParams(query)
  for (const [key, value] of carried) if (!own.has(key)) own.append(key, value)
  return `${path}?${own}${fragment}`
}

/** Whether a link leads to this same page with other rows in its tables, as no link that stands in a row may. */
export function changesTableState(href: string, page: string = location.href): boolean {
  if (!isOwnAddress(href, page)) return false
  const [target, own] = [new URL(href, page), new URL(page)]
  const isOther = ([key, value]: [string, string]) => key.startsWith(ANY_TABLE) && value !== own.searchParams.get(key)
  return target.pathname === own.pathname && [...target.searchParams].some(isOther)
}
