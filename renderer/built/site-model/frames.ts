/*
 * Turns the platform's answers about pages inside placed items, and about section menus, into
 * values with a fixed shape. Both parsers accept any value, take it apart field by field, and
 * replace what is unusable with null, a default or nothing at all. Links, pages and menu items go
 * through the same path cleaning, so an entry whose path does not lie on the site is dropped.
 * Nothing is kept between calls.
 */
import { listOf, oneOf, recordOf, textOr } from '@quendal/data/stored-values'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { cleanSitePath } from './site-path'
import { textOrNull } from './texts'

/**
 * A status outside this list is read as 'not_found'.
 */
const FRAME_STATUSES = ['ok', 'redirect', 'sign_in', 'forbidden', 'not_found'] as const

/** A page inside a placed item that has pages of its own. */
interface FramePage {
  readonly id: string
  readonly title: string
  readonly path: string
}

/** A page on the way to another, or below it. */
interface FrameLink {
  readonly id: string | null
  readonly title: string
  readonly path: string
}

/**
 * The status is 'ok' only together with a page, and 'redirect' only together with a target. Crumbs
 * and children are read whatever the status is.
 */
export interface FrameResolution {
  readonly status: (typeof FRAME_STATUSES)[number]
  readonly page: FramePage | null
  readonly crumbs: readonly FrameLink[]
  readonly children: readonly FrameLink[]
  /** For `redirect`. */
  readonly to: string | null
}

export interface FrameMenuItem {
  readonly id: string
  readonly placement_id: string | null
  readonly kind: string
  readonly title: string
  readonly path: string
  readonly parent_id: string | null
  /**
   * As the platform sent it, or 0 when that is no finite number; it is not derived from
   * `parent_id`.
   */
  readonly depth: number
}

/** The menu of a section. */
export interface FrameMenu {
  readonly items: readonly FrameMenuItem[]
  readonly style: 'header' | 'sidebar'
  /** The platform has more items than it sent. */
  readonly more: boolean
}

const titleOf = (value: unknown) => textOrNull(value) ?? 'Untitled'

/**
 * A blank title gives way to the label, and then to 'Untitled'. A missing id is allowed here, but
 * a path that cannot be cleaned loses the whole link.
 */
function readFrameLink(value: unknown): FrameLink | null {
  const { id, title, label, path } = recordOf(value)
  const clean = cleanSitePath(path)
  return clean === null ? null : { id: textOr(id, null), title: titleOf(textOrNull(title) ?? label), path: clean }
}

/**
 * An unreadable link becomes an empty list, which flatMap drops, so the rest keep their order.
 */
const readFrameLinks = (value: unknown) => listOf(value).flatMap((link) => readFrameLink(link) ?? [])

/**
 * A page is a link that must have an id; an empty one does not count.
 */
function readFramePage(value: unknown): FramePage | null {
  const link = readFrameLink(value)
  return link?.id ? { ...link, id: link.id } : null
}

export function parseFrameResolution(answer: unknown): FrameResolution {
  const given = recordOf(answer)
  const stated = oneOf(FRAME_STATUSES, given.status) ?? 'not_found'
  const page = stated === 'ok' ? readFramePage(given.page) : null
  const to = stated === 'redirect' ? cleanSitePath(given.to) : null
  // For example, { status: 'ok', page: { path: '/a' } } has no id, so the page is null and the
  // status becomes 'not_found'.
  const isIncomplete = (stated === 'ok' && !page) || (stated === 'redirect' && !to)
  return {
    status: isIncomplete ? 'not_found' : stated,
    page,
    crumbs: readFrameLinks(given.crumbs),
    children: readFrameLinks(given.children),
    to,
  }
}

export function parseFrameMenu(answer: unknown): FrameMenu {
  const { status, section, items, more } = recordOf(answer)
  // A closed section still tells its style, so the frame around it can be drawn; its items are
  // withheld.
  const isOk = status === 'ok'
  return {
    items: isOk ? listOf(items).flatMap((item) => readMenuItem(item) ?? []) : [],
    style: recordOf(section).menu_style === 'header' ? 'header' : 'sidebar',
    more: isOk && more === true,
  }
}

function readMenuItem(value: unknown): FrameMenuItem | null {
  const { id, placement_id, kind, title, path, parent_id, depth } = recordOf(value)
  const clean = cleanSitePath(path)
  // Both are required, since the menu functions find items by id and lead to them by path.
  if (typeof id !== 'string' || !id || !clean) return null
  return {
    id,
    placement_id: textOr(placement_id, null),
    kind: textOr(kind, ''),
    title: titleOf(title),
    path: clean,
    parent_id: textOr(parent_id, null),
    depth: isFiniteNumber(depth) ? depth : 0,
  }
}

/**
 * A menu without items is not usable, even if it was read from an 'ok' answer.
 */
export const isUsableMenu = (menu: unknown): menu is FrameMenu =>
  isRecord(menu) && Array.isArray(menu.items) && menu.items.length > 0
