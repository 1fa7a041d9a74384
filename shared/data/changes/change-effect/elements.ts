// Finding a record on a page of which nothing is known. Ids and keys come from outside, so they are compared as
// values and never built into a selector.
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { COLUMN_ATTRIBUTE, isPage } from '../page'

export const ID_ATTRIBUTES: readonly string[] = [
  'data-record-id',
  'data-row-id',
  'data-entity-id',
  'data-item-id',
  'data-task-row-id',
  'data-task-id',
  'data-note-id',
  'data-records-card',
  'data-records-kind-card',
  'data-records-page-row',
  'data-records-page-card',
]

const ELEMENTS_MAX = 6

export const CARRIES_ID = ID_ATTRIBUTES.map((name) => `[${name}]`).join(', ')
/** Where a record is only mentioned: around the page's content, in notices and in the chat. */
const NEVER_COUNTS = `nav, aside, header, [role="navigation"], [role="banner"], [aria-label="Breadcrumb"],
  [data-composer], [data-composer-card], [data-agent-main-input], [data-quendal-notices],
  [data-chat-room-row], [data-chat-scroller], [data-transcript-anchor]`
const LINK_LIKE = 'a, [role="link"], [data-record-token], [data-card-link]'
const TABLE_ROW = 'tr, [role="row"]'
const ROW_LIKE = `${TABLE_ROW}, li, [data-card]`

export const counts = (element: Element) => element.closest(NEVER_COUNTS) === null

export const mainElement = (root: ParentNode = document) => root.querySelector('main, [role="main"]')

/** The elements of the main area that stand for a record. */
export const recordElements = (root: ParentNode = document) =>
  [...(mainElement(root) ?? root).querySelectorAll(CARRIES_ID)].filter(
    (element) => counts(element) && !element.matches(LINK_LIKE),
  )

const pathNames = ({ pathname }: { readonly pathname: string }, id: string) => pathname.split('/').includes(id)

/** The rows whose first link leads to the record. */
function linkedRows(recordId: string, area: ParentNode): Element[] {
  return [...area.querySelectorAll('a[href]')].flatMap((link) => {
    const address = nullIfThrown(() => new URL(link.getAttribute('href') ?? '', 'https://page.invalid'))
    const row = address && pathNames(address, recordId) && counts(link) && link.closest(ROW_LIKE)
    return row && area.contains(row) && row.querySelector('a[href]') === link ? row : []
  })
}

export function findRecordElements(recordId: string, root?: ParentNode): Element[] {
  if (!recordId || !isPage()) return []
  const page = root ?? document
  const marked = recordElements(page).filter((element) =>
    ID_ATTRIBUTES.some((name) => element.getAttribute(name) === recordId),
  )
  const outermost = marked.filter((element) => !marked.some((other) => other !== element && other.contains(element)))
  return (outermost.length > 0 ? outermost : linkedRows(recordId, mainElement(page) ?? page)).slice(0, ELEMENTS_MAX)
}

/** The cells of these fields in those of the elements that are table rows. */
export const cellsOf = (elements: readonly Element[], fieldKeys: readonly string[]) =>
  elements.flatMap((row) =>
    [...row.querySelectorAll(`[${COLUMN_ATTRIBUTE}]`)].filter(
      (cell) => fieldKeys.includes(cell.getAttribute(COLUMN_ATTRIBUTE) ?? '') && cell.closest(TABLE_ROW) === row,
    ),
  )

export function addressNames(recordId: string): boolean {
  if (!recordId || !isPage()) return false
  return pathNames(location, recordId) || [...new URLSearchParams(location.search).values()].includes(recordId)
}
