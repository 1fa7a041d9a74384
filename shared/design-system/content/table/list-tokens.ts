// What all list views have alike, so that one style sheet and one reader serve them.

/** In pixels. */
export const ROW_HEIGHT_BY_DENSITY = { condensed: 24, normal: 28, spacious: 36 } as const

export type RowDensity = keyof typeof ROW_HEIGHT_BY_DENSITY

/** The `data-slot` of each part. */
export const TABLE_PART_ATTRS = {
  table: 'data-table',
  headerRow: 'data-table-header',
  bodyRow: 'data-table-row',
} as const

/** On the root of a list that is drawn as the desktop draws its lists. */
export const MAC_TABLE_ATTR = 'data-mac-table'
