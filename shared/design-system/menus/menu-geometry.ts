// One set of measurements, so that a menu row, a select option and a picker row look and size alike.
// Tailwind finds a class only where it stands in full, so the variants of one rule are written out.

export const MENU_PANEL_SHAPE_CLASS = 'rounded-[0.625rem] p-1'

export const MENU_WIDTH_VAR_CLASS = '[--orvek-menu-width:17.5rem]'

const WITHIN_VIEWPORT = 'min-w-0 max-w-[calc(100vw-1rem)]'

export const MENU_PANEL_WIDTH_CLASS = {
  standard: `${MENU_WIDTH_VAR_CLASS} w-(--orvek-menu-width) ${WITHIN_VIEWPORT}`,
  wide: `w-90 ${WITHIN_VIEWPORT}`,
  content: '',
} as const

const PICKER_WIDTH = `${MENU_WIDTH_VAR_CLASS} w-[max(var(--orvek-menu-width),var(--radix-popper-anchor-width,0px))] ${WITHIN_VIEWPORT}`

/** The menu's width or the trigger's, whichever is larger. Radix names the trigger's alike for all three. */
export const PICKER_PANEL_WIDTH_CLASS = { select: PICKER_WIDTH, dropdown: PICKER_WIDTH, popover: PICKER_WIDTH } as const

export const PICKER_LIST_HOST_CLASS = `${MENU_WIDTH_VAR_CLASS} has-data-orvek-picker-list:w-[max(var(--orvek-menu-width),var(--radix-popper-anchor-width,0px))] has-data-orvek-picker-list:min-w-0 has-data-orvek-picker-list:max-w-[calc(100vw-1rem)] has-data-orvek-picker-list:rounded-[0.625rem]`

export const MENU_ROW_SIZE_CLASS =
  'min-h-7.5 rounded-md text-[0.8125rem]/tight pointer-coarse:min-h-11 [&_svg]:size-4 [&_svg]:shrink-0'

export const PICKER_ROW_CLASS = MENU_ROW_SIZE_CLASS

export const PICKER_ROW_END_CHECK_CLASS = '[&>.glyph-check]:order-last [&>.glyph-check]:ms-auto'

export const MENU_LABEL_SIZE_CLASS = 'px-2 pt-1.5 pb-0.5'

export const MENU_SEPARATOR_SIZE_CLASS = 'mx-1.5 my-1'

export const MENU_END_MARK_CLASS = 'ms-auto flex size-4 shrink-0 items-center justify-center'

export const MENU_GROUP_HEADING_CLASS =
  '[&_[cmdk-group-heading]]:px-2 [&_[cmdk-group-heading]]:pt-1.5 [&_[cmdk-group-heading]]:pb-0.5'

export const PICKER_LIST_CLASS =
  '[&_[role=option]]:min-h-7.5 [&_[role=option]]:rounded-md [&_[role=option]]:text-[0.8125rem]/tight pointer-coarse:[&_[role=option]]:min-h-11 [&_[role=option]_svg]:size-4 [&_[role=option]_svg]:shrink-0 [&_[role=option]>.glyph-check]:order-last [&_[role=option]>.glyph-check]:ms-auto'

export const MENU_CONTROL_COLUMN_CLASS =
  'flex flex-col items-stretch gap-0.5 [&_button]:w-full [&_button]:justify-start [&_button]:gap-2 [&_button]:ps-2 [&_button_svg]:size-4 [&_button:not(:has(svg))]:ps-8'

export const SOLID_POPOVER_SURFACE_CLASS = 'bg-popover backdrop-filter-none'
