import { isRecord } from '@quendal/kit/unknown-value'

/** The menu rows that a block's presentation may choose from, in their order. */
export const BLOCK_MENU_ROWS = ['fullscreen', 'window', 'copy'] as const

export type GovernedMenuRow = (typeof BLOCK_MENU_ROWS)[number]

/** How a block presents its title and menu. */
export interface BlockMenuOptions {
  readonly title_fallback: 'none' | 'type_label'
  readonly full_screen: boolean
  /** Null shows all rows. */
  readonly menu_rows: readonly GovernedMenuRow[] | null
}

const DEFAULTS: BlockMenuOptions = { title_fallback: 'type_label', full_screen: true, menu_rows: null }

/** The part of a stored presentation that can be used; nothing when no part can. */
export function parseBlockMenuOptions(value: unknown): Partial<BlockMenuOptions> | undefined {
  if (!isRecord(value)) return undefined
  const { title_fallback: title, full_screen: fullScreen, menu_rows: rows } = value
  const options: Partial<BlockMenuOptions> = {
    ...((title === 'none' || title === 'type_label') && { title_fallback: title }),
    ...(typeof fullScreen === 'boolean' && { full_screen: fullScreen }),
    ...(rows === null && { menu_rows: null }),
    ...(Array.isArray(rows) && { menu_rows: BLOCK_MENU_ROWS.filter((row) => rows.includes(row)) }),
  }
  return Object.keys(options).length > 0 ? options : undefined
}

export const withBlockMenuDefaults = (options: Partial<BlockMenuOptions> | null | undefined): BlockMenuOptions => ({
  ...DEFAULTS,
  ...options,
})
