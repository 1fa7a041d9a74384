/**
 * Sent from the pressed element before the browser opens its menu. Whoever shows a menu of its own cancels it.
 */
export const TABLE_MENU_EVENT = 'orvek-table-menu'

/** Where on the page the menu is asked for. */
type MenuPoint = Pick<MouseEvent, 'clientX' | 'clientY'>

export interface TableMenuRequest {
  /** What the table or the application says of the place. */
  readonly context: unknown
  /** What that was made from; absent for the groups of an answer. */
  readonly payload?: unknown
  readonly point: MenuPoint
}

/** Answers whether somebody shows a menu. */
export const askForMenu = (from: Element, detail: TableMenuRequest): boolean =>
  !from.dispatchEvent(new CustomEvent(TABLE_MENU_EVENT, { bubbles: true, cancelable: true, detail }))
