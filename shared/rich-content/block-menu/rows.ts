import { listen } from '@quendal/data/listeners'
import { globalSlot } from '@quendal/kit/global-slot'
import type { ComponentType } from 'react'

/** In the order of every menu. Rows with other ids are never shown. */
export const BLOCK_MENU_ROW_ORDER = [
  'controls',
  'fullscreen',
  'window',
  'copy',
  'download',
  'print',
  'calendar',
  'tasks',
  'chart',
  'data',
  'source',
  'hide',
  'attach_code',
  'attach_text',
  'attach_screenshot',
  'canvas',
  'versions',
] as const

export interface BlockMenuRow {
  readonly id: (typeof BLOCK_MENU_ROW_ORDER)[number]
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  /** Why it is disabled, or what it does. */
  readonly reason?: string
  /** The embedding gives it, so that no block's presentation leaves it out. */
  readonly host?: boolean
  run(): void
}

/** Always holds the row of the latest draw. */
export interface BlockMenuRowHolder {
  row?: BlockMenuRow
}

/** The rows by the element around the block that they belong to. */
export const blockMenuRegistry = () =>
  globalSlot('quendal.rich-content.block-menu-rows', () => ({
    scopes: new WeakMap<Element, Map<string, BlockMenuRowHolder>>(),
    listeners: new Set<() => void>(),
  }))

export const subscribeBlockMenuRows = (listener: () => void): (() => void) =>
  listen(blockMenuRegistry().listeners, listener)

/** The rows that apply to a place in the page. Of two with one id the nearer counts. */
export function collectBlockMenuRows(node: Node | null): BlockMenuRow[] {
  const found = new Map<string, BlockMenuRow>()
  let element = node instanceof Element ? node : (node?.parentElement ?? null)
  for (; element; element = element.parentElement) {
    for (const [id, { row }] of blockMenuRegistry().scopes.get(element) ?? []) {
      if (row && !found.has(id)) found.set(id, row)
    }
  }
  return BLOCK_MENU_ROW_ORDER.flatMap((id) => found.get(id) ?? [])
}
